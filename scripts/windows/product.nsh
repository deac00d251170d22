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
