; What both programs are made of; the names are those of common/product.ts.
!define PRODUCT "Quorvane Tools"
!define SCHEME quorvane-tools
Target amd64-unicode
!include LogicLib.nsh

Name "${PRODUCT}"
OutFile "${TARGET}"
Icon "${ICON}"
RequestExecutionLevel user
VIProductVersion "${NUMBERS}"
VIAddVersionKey FileVersion "${VERSION}"
VIAddVersionKey FileDescription "${PRODUCT}" ; browsers say it when they open a link of the application
VIAddVersionKey ProductName "${PRODUCT}"
VIAddVersionKey LegalCopyright "${PRODUCT}"

; The installed copy lies in `app` or `app2`. A new one is unpacked into the other folder, and counts once
; it has the file `.ready`, as an update does. Only then does the one before it go.
!macro FIND_COPY FOLDER COPY OTHER
  StrCpy ${COPY} "${FOLDER}\app"
  StrCpy ${OTHER} "${FOLDER}\app2"
  ${IfNot} ${FileExists} "${COPY}\.ready"
  ${AndIf} ${FileExists} "${OTHER}\.ready"
    StrCpy ${COPY} "${FOLDER}\app2"
    StrCpy ${OTHER} "${FOLDER}\app"
  ${EndIf}
!macroend

!macro REMOVE_COPY FOLDER
  Delete "${FOLDER}\.ready"
  RMDir /r "${FOLDER}"
!macroend

; Only one program at a time changes these folders. RESULT is 0 for it, and it stays so until it ends.
!macro TAKE_TURN RESULT
  System::Call 'kernel32::CreateMutexW(p 0, i 0, w "${PRODUCT} setup") p .r0 ? e'
  Pop ${RESULT}
  ${If} ${RESULT} <> 0
    System::Call 'kernel32::CloseHandle(p r0)'
  ${EndIf}
!macroend
