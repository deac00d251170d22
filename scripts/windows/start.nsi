; Starts the installed copy beside it, without a terminal. With QUORVANE_MESSAGE it shows that text
; instead: what keeps the application from starting.
!include product.nsh
SilentInstall silent
Caption "${PRODUCT}" ; the title of its messages
LoadLanguageFile "${NSISDIR}/Contrib/Language files/English.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/Vietnamese.nlf"

LangString NOT_STARTED ${LANG_ENGLISH} "${PRODUCT} could not start."
LangString NOT_STARTED ${LANG_VIETNAMESE} "Không mở được ${PRODUCT}."
LangString INCOMPLETE ${LANG_ENGLISH} "It is not completely installed. Run the setup program again."
LangString INCOMPLETE ${LANG_VIETNAMESE} "Ứng dụng chưa được cài đặt đầy đủ. Hãy chạy lại trình cài đặt."
LangString FULL ${LANG_ENGLISH} "Is the disk full? Free up some space, then try again."
LangString FULL ${LANG_VIETNAMESE} "Ổ đĩa đã đầy? Hãy giải phóng dung lượng rồi thử lại."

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

  !insertmacro FIND_COPY $EXEDIR $7 $8
  ${IfNot} ${FileExists} "$7\.ready"
    !insertmacro SHOW "$(INCOMPLETE)"
    Quit
  ${EndIf}

  ; The command line can be longer than a text may be here, so it goes through memory.
  System::Call 'kernel32::GetCommandLineW() p .r0'
  System::Call 'shlwapi::PathGetArgsW(p r0) p .r0'
  StrCpy $1 '"$7\node.exe" "$7\scripts\start.cjs" '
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
    !insertmacro SHOW "$7\node.exe ($6)"
    Quit
  ${EndIf}

  ; A setup program that was cut off has left more than the copy that runs.
  ${If} ${FileExists} "$8\*.*"
    !insertmacro TAKE_TURN $9
    ${If} $9 = 0
      !insertmacro REMOVE_COPY $8
    ${EndIf}
  ${EndIf}
SectionEnd

; System::Call needs a file in the temporary folder.
Function .onInstFailed
  !insertmacro SHOW "$(FULL)"
FunctionEnd
