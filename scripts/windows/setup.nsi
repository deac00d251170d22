; The setup program: asks nothing, needs no administrator, and leaves what the user has made alone.
!include product.nsh
!include FileFunc.nsh
!include MUI2.nsh

!define UNINSTALL_KEY "Software\Microsoft\Windows\CurrentVersion\Uninstall\${PRODUCT}"

InstallDir "$LOCALAPPDATA\Programs\${PRODUCT}"
InstallDirRegKey HKCU "${UNINSTALL_KEY}" InstallLocation
; Not /SOLID: that unpacks all into the temporary folder first, and takes a full disk for a damaged download.
SetCompressor lzma
SetCompressorDictSize 64
ManifestDPIAware true
AllowSkipFiles off
ShowInstDetails nevershow
ShowUninstDetails nevershow
BrandingText "${PRODUCT} ${VERSION}"

!define MUI_ICON "${ICON}"
!define MUI_UNICON "${ICON}"
!define MUI_INSTFILESPAGE_ABORTHEADER_SUBTEXT "$(FAILED)"
!insertmacro MUI_PAGE_INSTFILES
!insertmacro MUI_UNPAGE_INSTFILES
!insertmacro MUI_LANGUAGE English
!insertmacro MUI_LANGUAGE Vietnamese

LangString RUNS ${LANG_ENGLISH} "${PRODUCT} is running. End it first: choose $\"Quit$\" in its menu beside the clock, or in its settings."
LangString RUNS ${LANG_VIETNAMESE} "${PRODUCT} đang chạy. Hãy thoát trước: chọn $\"Thoát ứng dụng$\" trong menu cạnh đồng hồ, hoặc trong cài đặt của ứng dụng."
LangString REMOVE ${LANG_ENGLISH} "Remove ${PRODUCT} from this computer? Your projects, accounts and settings stay."
LangString REMOVE ${LANG_VIETNAMESE} "Gỡ ${PRODUCT} khỏi máy này? Dự án, tài khoản và cài đặt của bạn vẫn được giữ lại."
LangString BUSY ${LANG_ENGLISH} "${PRODUCT} is being installed or removed already. Wait until that has finished."
LangString BUSY ${LANG_VIETNAMESE} "${PRODUCT} đang được cài đặt hoặc gỡ bỏ. Hãy chờ cho đến khi xong."
LangString FAILED ${LANG_ENGLISH} "Is the disk full? Free up some space, then run this setup again. What was installed before still works."
LangString FAILED ${LANG_VIETNAMESE} "Ổ đĩa đã đầy? Hãy giải phóng dung lượng rồi chạy lại trình cài đặt này. Phiên bản đã cài trước đó vẫn dùng được."

Var OLD
Var NEW

!macro TRY_AGAIN_OR_QUIT REASON
  ${If} ${Cmd} `MessageBox MB_RETRYCANCEL|MB_ICONINFORMATION "${REASON}" /SD IDCANCEL IDCANCEL`
    SetErrorLevel 2
    Quit
  ${EndIf}
!macroend

!macro WAIT_FOR_TURN
  ${Do}
    !insertmacro TAKE_TURN $1
    ${If} $1 = 0
      ${ExitDo}
    ${EndIf}
    !insertmacro TRY_AGAIN_OR_QUIT $(BUSY)
  ${Loop}
!macroend

; Windows lets nobody write into a program that runs.
!macro WAIT_FOR_ITS_END
  ${DoWhile} ${FileExists} "$OLD\node.exe"
    ClearErrors
    FileOpen $0 "$OLD\node.exe" a
    ${IfNot} ${Errors}
      FileClose $0
      ${ExitDo}
    ${EndIf}
    !insertmacro TRY_AGAIN_OR_QUIT $(RUNS)
  ${Loop}
!macroend

; In one step, so that there is always a whole one. It is in use while it shows a message.
!define MOVEFILE_REPLACE_EXISTING 1
!macro PUT_IN_PLACE PROGRAM
  ${Do}
    System::Call 'kernel32::MoveFileExW(w "$NEW\${PROGRAM}", w "$INSTDIR\${PROGRAM}", i ${MOVEFILE_REPLACE_EXISTING}) i .r0'
    ${If} $0 <> 0
      ${ExitDo}
    ${EndIf}
    !insertmacro TRY_AGAIN_OR_QUIT $(RUNS)
  ${Loop}
!macroend

!macro ABORT_AFTER_ERROR
  ${If} ${Errors}
    Abort
  ${EndIf}
!macroend

Section
  !insertmacro WAIT_FOR_TURN
  !insertmacro FIND_COPY $INSTDIR $OLD $NEW
  !insertmacro WAIT_FOR_ITS_END
  !insertmacro REMOVE_COPY $NEW
  SetOutPath $NEW
  File "/oname=${PRODUCT}.exe" "${START}"
  ClearErrors
  WriteUninstaller "$NEW\Uninstall.exe"
  !insertmacro ABORT_AFTER_ERROR
  File /r "${APP}/*.*"

  !insertmacro WAIT_FOR_ITS_END ; it may have been started meanwhile
  SetOutPath "$INSTDIR"
  ClearErrors
  FileOpen $0 "$NEW\.ready" w
  !insertmacro ABORT_AFTER_ERROR
  FileClose $0
  !insertmacro PUT_IN_PLACE Uninstall.exe
  !insertmacro PUT_IN_PLACE "${PRODUCT}.exe"
  !insertmacro REMOVE_COPY $OLD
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
  SetAutoClose true ; a failure stays on the screen
SectionEnd

Function .onInstFailed
  ${If} $NEW != "" ; else it has failed before its turn
    SetOutPath "$TEMP" ; Windows removes no folder that a program is in
    !insertmacro REMOVE_COPY $NEW
    RMDir "$INSTDIR"
  ${EndIf}
FunctionEnd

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
  !insertmacro WAIT_FOR_TURN
  !insertmacro FIND_COPY $INSTDIR $OLD $NEW
  !insertmacro WAIT_FOR_ITS_END
  !insertmacro REMOVE_COPY $OLD
  !insertmacro REMOVE_COPY $NEW
  Delete "$INSTDIR\${PRODUCT}.exe"
  Delete "$INSTDIR\Uninstall.exe"
  RMDir "$INSTDIR"
  Delete "$DESKTOP\${PRODUCT}.lnk"
  Delete "$SMPROGRAMS\${PRODUCT}.lnk"
  DeleteRegKey HKCU "${UNINSTALL_KEY}"
  RMDir /r "$APPDATA\${PRODUCT}\clips" ; gigabytes that the application would make anew

  ; The links in the browser, unless they open another copy.
  StrCpy $0 '"$INSTDIR\'
  StrLen $1 $0
  ReadRegStr $2 HKCU "Software\Classes\${SCHEME}\shell\open\command" ""
  StrCpy $2 $2 $1
  ${If} $2 == $0
    DeleteRegKey HKCU "Software\Classes\${SCHEME}"
  ${EndIf}
  SetAutoClose true
SectionEnd
