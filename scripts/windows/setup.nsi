; The setup program: asks nothing, needs no administrator, and leaves what the user has made alone.
!include product.nsh
!include FileFunc.nsh
!include MUI2.nsh

!define UNINSTALL_KEY "Software\Microsoft\Windows\CurrentVersion\Uninstall\${PRODUCT}"

InstallDir "$LOCALAPPDATA\Programs\${PRODUCT}"
InstallDirRegKey HKCU "${UNINSTALL_KEY}" InstallLocation
SetCompressor /SOLID lzma
SetCompressorDictSize 64
ManifestDPIAware true
AllowSkipFiles off
AutoCloseWindow true
ShowInstDetails nevershow
ShowUninstDetails nevershow
BrandingText "${PRODUCT} ${VERSION}"

!define MUI_ICON "${ICON}"
!define MUI_UNICON "${ICON}"
!insertmacro MUI_PAGE_INSTFILES
!insertmacro MUI_UNPAGE_INSTFILES
!insertmacro MUI_LANGUAGE English
!insertmacro MUI_LANGUAGE Vietnamese

LangString RUNS ${LANG_ENGLISH} "${PRODUCT} is running. End it first: choose $\"Quit$\" in its menu beside the clock, or in its settings."
LangString RUNS ${LANG_VIETNAMESE} "${PRODUCT} đang chạy. Hãy thoát trước: chọn $\"Thoát ứng dụng$\" trong menu cạnh đồng hồ, hoặc trong cài đặt của ứng dụng."
LangString REMOVE ${LANG_ENGLISH} "Remove ${PRODUCT} from this computer? Your projects, accounts and settings stay."
LangString REMOVE ${LANG_VIETNAMESE} "Gỡ ${PRODUCT} khỏi máy này? Dự án, tài khoản và cài đặt của bạn vẫn được giữ lại."

; Windows lets nobody write into a program that runs.
!macro WAIT_FOR_ITS_END
  ${DoWhile} ${FileExists} "$INSTDIR\app\node.exe"
    ClearErrors
    FileOpen $0 "$INSTDIR\app\node.exe" a
    ${IfNot} ${Errors}
      FileClose $0
      ${ExitDo}
    ${EndIf}
    ${If} ${Cmd} `MessageBox MB_RETRYCANCEL|MB_ICONINFORMATION "$(RUNS)" /SD IDCANCEL IDCANCEL`
      SetErrorLevel 2
      Quit
    ${EndIf}
  ${Loop}
!macroend

Section
  !insertmacro WAIT_FOR_ITS_END
  RMDir /r "$INSTDIR\app"
  SetOutPath "$INSTDIR\app"
  File /r "${APP}/*.*"
  SetOutPath "$INSTDIR"
  File "/oname=${PRODUCT}.exe" "${START}"
  WriteUninstaller "$INSTDIR\Uninstall.exe"
  CreateShortcut "$DESKTOP\${PRODUCT}.lnk" "$INSTDIR\${PRODUCT}.exe"
  CreateShortcut "$SMPROGRAMS\${PRODUCT}.lnk" "$INSTDIR\${PRODUCT}.exe"

  WriteRegStr HKCU "${UNINSTALL_KEY}" DisplayName "${PRODUCT}"
  WriteRegStr HKCU "${UNINSTALL_KEY}" DisplayVersion "${VERSION}"
  WriteRegStr HKCU "${UNINSTALL_KEY}" DisplayIcon "$INSTDIR\${PRODUCT}.exe"
  WriteRegStr HKCU "${UNINSTALL_KEY}" Publisher "${PRODUCT}"
  WriteRegStr HKCU "${UNINSTALL_KEY}" InstallLocation "$INSTDIR"
  WriteRegStr HKCU "${UNINSTALL_KEY}" UninstallString '"$INSTDIR\Uninstall.exe"'
  WriteRegStr HKCU "${UNINSTALL_KEY}" QuietUninstallString '"$INSTDIR\Uninstall.exe" /S'
  WriteRegDWORD HKCU "${UNINSTALL_KEY}" NoModify 1
  WriteRegDWORD HKCU "${UNINSTALL_KEY}" NoRepair 1
  ${GetSize} "$INSTDIR" "/S=0K" $0 $1 $2
  WriteRegDWORD HKCU "${UNINSTALL_KEY}" EstimatedSize $0
SectionEnd

Function .onInstSuccess
  ${IfNot} ${Silent}
    Exec '"$INSTDIR\${PRODUCT}.exe"'
  ${EndIf}
FunctionEnd

Function un.onInit
  ${IfNot} ${Cmd} `MessageBox MB_YESNO|MB_ICONQUESTION "$(REMOVE)" /SD IDYES IDYES`
    Quit
  ${EndIf}
FunctionEnd

Section Uninstall
  !insertmacro WAIT_FOR_ITS_END
  RMDir /r "$INSTDIR\app"
  Delete "$INSTDIR\${PRODUCT}.exe"
  Delete "$INSTDIR\Uninstall.exe"
  RMDir "$INSTDIR"
  Delete "$DESKTOP\${PRODUCT}.lnk"
  Delete "$SMPROGRAMS\${PRODUCT}.lnk"
  DeleteRegKey HKCU "${UNINSTALL_KEY}"

  ; The links in the browser, unless they open another copy.
  StrCpy $0 '"$INSTDIR\'
  StrLen $1 $0
  ReadRegStr $2 HKCU "Software\Classes\${SCHEME}\shell\open\command" ""
  StrCpy $2 $2 $1
  ${If} $2 == $0
    DeleteRegKey HKCU "Software\Classes\${SCHEME}"
  ${EndIf}
SectionEnd
