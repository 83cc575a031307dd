; The setup for Windows: installs the game for the current user without a question, adds it to the start menu and starts it.
; ../../release passes VERSION, COMPRESSOR, BUILD (the folder with the published game) and OUTPUT.

!include LogicLib.nsh
Target amd64-unicode
SetCompressor /SOLID ${COMPRESSOR}
Name "Blastrix"
OutFile "${OUTPUT}"
Icon "..\Icon.ico"
UninstallIcon "..\Icon.ico"
RequestExecutionLevel user
ShowInstDetails nevershow
ShowUninstDetails nevershow
AutoCloseWindow true
XPStyle on
VIProductVersion "${VERSION}.0"
VIAddVersionKey "ProductName" "Blastrix"
VIAddVersionKey "FileDescription" "Blastrix Setup"
VIAddVersionKey "FileVersion" "${VERSION}"
VIAddVersionKey "LegalCopyright" "Blastrix"

!define UNINSTALL "Software\Microsoft\Windows\CurrentVersion\Uninstall\Blastrix"
!define MENU_ENTRY "$SMPROGRAMS\Blastrix.lnk"

Page instfiles
UninstPage uninstConfirm
UninstPage instfiles

; The folder is fixed, because updating and uninstalling delete it. The saves are elsewhere.
!macro Begin
  StrCpy $INSTDIR "$LOCALAPPDATA\Programs\Blastrix"
  ${If} ${FileExists} "$INSTDIR\Blastrix.exe"
    ClearErrors
    FileOpen $0 "$INSTDIR\Blastrix.exe" a
    ${If} ${Errors}
      MessageBox MB_OK|MB_ICONEXCLAMATION "Blastrix is running. Quit the game and try again." /SD IDOK
      Abort
    ${EndIf}
    FileClose $0
  ${EndIf}
!macroend

Function .onInit
  !insertmacro Begin
FunctionEnd

Function un.onInit
  !insertmacro Begin
FunctionEnd

Section
  RMDir /r "$INSTDIR"
  SetOutPath "$INSTDIR"
  File /r "${BUILD}/*"
  WriteUninstaller "$INSTDIR\Uninstall.exe"
  CreateShortcut "${MENU_ENTRY}" "$INSTDIR\Blastrix.exe"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayName" "Blastrix"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayVersion" "${VERSION}"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayIcon" "$INSTDIR\Blastrix.exe"
  WriteRegStr HKCU "${UNINSTALL}" "UninstallString" '"$INSTDIR\Uninstall.exe"'
  WriteRegDWORD HKCU "${UNINSTALL}" "NoModify" 1
  WriteRegDWORD HKCU "${UNINSTALL}" "NoRepair" 1
SectionEnd

Function .onInstSuccess
  ${IfNot} ${Silent}
    Exec '"$INSTDIR\Blastrix.exe"'
  ${EndIf}
FunctionEnd

Section Uninstall
  RMDir /r "$INSTDIR"
  Delete "${MENU_ENTRY}"
  DeleteRegKey HKCU "${UNINSTALL}"
SectionEnd
