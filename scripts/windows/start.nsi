; Starts the installed copy beside it, without a terminal. With QUORVANE_MESSAGE it shows that text
; instead: what keeps the application from starting.
!include product.nsh
SilentInstall silent
LoadLanguageFile "${NSISDIR}/Contrib/Language files/English.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/Vietnamese.nlf"

LangString NOT_STARTED ${LANG_ENGLISH} "${PRODUCT} could not start."
LangString NOT_STARTED ${LANG_VIETNAMESE} "Không mở được ${PRODUCT}."

!define CREATE_NO_WINDOW 0x08000000
!define STARTUPINFO_BYTES 104
!define PROCESS_INFORMATION_BYTES 24
!define LONGEST_COMMAND_BYTES 65536

!macro SHOW TEXT
  MessageBox MB_OK|MB_ICONEXCLAMATION|MB_TOPMOST|MB_SETFOREGROUND "$(NOT_STARTED)$\r$\n$\r$\n${TEXT}"
!macroend

Section
  ReadEnvStr $0 QUORVANE_MESSAGE
  ${If} $0 != ""
    !insertmacro SHOW $0
    Quit
  ${EndIf}

  ; The command line can be longer than a text may be here, so it goes through memory.
  System::Call 'kernel32::GetCommandLineW() p .r0'
  System::Call 'shlwapi::PathGetArgsW(p r0) p .r0'
  StrCpy $1 '"$EXEDIR\app\node.exe" "$EXEDIR\app\scripts\start.cjs" '
  System::Alloc ${LONGEST_COMMAND_BYTES}
  Pop $2
  System::Call 'kernel32::lstrcpyW(p r2, w r1)'
  System::Call 'kernel32::lstrcatW(p r2, p r0)'

  System::Call 'kernel32::SetEnvironmentVariableW(w "QUORVANE_STARTER", w "$EXEPATH")'
  System::Alloc ${STARTUPINFO_BYTES}
  Pop $3
  System::Call '*$3(i ${STARTUPINFO_BYTES})'
  System::Alloc ${PROCESS_INFORMATION_BYTES}
  Pop $4
  System::Call 'kernel32::CreateProcessW(p 0, p r2, p 0, p 0, i 0, i ${CREATE_NO_WINDOW}, p 0, p 0, p r3, p r4) i .r5 ? e'
  Pop $6
  ${If} $5 = 0
    !insertmacro SHOW "$EXEDIR\app\node.exe ($6)"
  ${EndIf}
SectionEnd
