/*
 * Shows the Windows dialogs through PowerShell scripts that drive Windows Forms. The methods
 * choose one of two fixed scripts and hand over titles, paths and labels as data. Both scripts
 * first show the unseen owner window, then the dialog on top of it, and set $chosen only when it
 * ends with OK. The last step prints $chosen as a JSON list, or null when it is unset, and that is
 * what gets parsed here.
 */
import { win32 } from 'node:path'
import type { FileFilter } from '../../../../common/dialogs'
import { powershell } from '../programs'
import { type DialogProgram, dialogFailed, questionText } from './DialogProgram'
import { filterName } from './filters'

// The first window of a program that was started without a console window stays hidden, and a
// dialog without an owner opens behind the others: an unseen window takes both upon itself.
const OWNER = `
Add-Type -AssemblyName System.Windows.Forms
[System.Windows.Forms.Application]::EnableVisualStyles()
$owner = New-Object System.Windows.Forms.Form -Property @{
  Opacity = 0; ShowInTaskbar = $false; TopMost = $true; StartPosition = 'CenterScreen'
}
$owner.Show()
`

// The console's encoding would lose letters, so all but ASCII is printed as JSON escapes.
const PRINT_CHOSEN = `
$json = if ($chosen) { ConvertTo-Json -Compress -InputObject @($chosen) } else { 'null' }
[regex]::Replace($json, '[^ -~]', { '\\u{0:x4}' -f [int][char]$args[0].Value })
`

/**
 * Serves opening, saving and choosing folders alike: the data names the dialog class, the
 * properties to set and the property that holds the result. Undefined properties vanish in
 * JSON.stringify, so the loop doesn't touch them and the dialog keeps its own defaults.
 */
const FILE_DIALOG = `${OWNER}
$dialog = New-Object "System.Windows.Forms.$($data.dialog)"
foreach ($property in $data.properties.PSObject.Properties) {
  $dialog.($property.Name) = $property.Value
}
if ($dialog.ShowDialog($owner) -eq 'OK') { $chosen = $dialog.($data.result) }
${PRINT_CHOSEN}`

/**
 * A button with a DialogResult closes the box by itself. As CancelButton, $cancel also answers to
 * Escape. The focused button is the one that Enter presses, so ActiveControl decides the default.
 */
const QUESTION = `${OWNER}
$box = New-Object System.Windows.Forms.Form -Property @{
  Text = $data.title; StartPosition = 'CenterScreen'; FormBorderStyle = 'FixedDialog'
  MinimizeBox = $false; MaximizeBox = $false; AutoSize = $true; AutoSizeMode = 'GrowAndShrink'
}
$rows = New-Object System.Windows.Forms.FlowLayoutPanel -Property @{
  FlowDirection = 'TopDown'; WrapContents = $false; AutoSize = $true; Padding = '12, 12, 12, 12'
}
$text = New-Object System.Windows.Forms.Label -Property @{
  Text = $data.text; AutoSize = $true; MaximumSize = '420, 0'; Margin = '3, 3, 3, 15'
}
$buttons = New-Object System.Windows.Forms.FlowLayoutPanel -Property @{ AutoSize = $true }
$confirm = New-Object System.Windows.Forms.Button -Property @{
  Text = $data.confirm; DialogResult = 'OK'; AutoSize = $true
}
$cancel = New-Object System.Windows.Forms.Button -Property @{
  Text = $data.cancel; DialogResult = 'Cancel'; AutoSize = $true
}
$buttons.Controls.AddRange(@($confirm, $cancel))
$rows.Controls.AddRange(@($text, $buttons))
$box.Controls.Add($rows)
$box.CancelButton = $cancel
$box.ActiveControl = if ($data.cancelIsDefault) { $cancel } else { $confirm }
if ($box.ShowDialog($owner) -eq 'OK') { $chosen = 'confirm' }
${PRINT_CHOSEN}`

/**
 * Names and patterns alternate between bars: 'Video' with mp4 and mov becomes 'Video|*.mp4;*.mov'.
 * Windows ignores case in file names, so no capital variants are needed.
 */
const filterText = (filters: FileFilter[] = []) =>
  filters
    .flatMap((filter) => [
      filterName(filter),
      filter.extensions
        .map((extension) => (extension === '*' ? '*.*' : `*.${extension}`))
        .join(';'),
    ])
    .join('|')

export const windowsForms: DialogProgram = {
  staysInFront: true,
  open: ({ title, directory, multiple, filters, startFolder }) =>
    powershell(
      FILE_DIALOG,
      directory
        ? {
            dialog: 'FolderBrowserDialog',
            properties: { Description: title, SelectedPath: startFolder },
            result: 'SelectedPath',
          }
        : {
            dialog: 'OpenFileDialog',
            properties: {
              Title: title,
              Multiselect: multiple,
              InitialDirectory: startFolder,
              Filter: filterText(filters),
            },
            result: 'FileNames',
          },
    ),
  // The win32 functions split at backslashes on every platform: 'C:\Clips\a.mp4' gives 'C:\Clips'
  // and 'a.mp4'.
  save: ({ title, defaultPath, filters }) =>
    powershell(FILE_DIALOG, {
      dialog: 'SaveFileDialog',
      properties: {
        Title: title,
        InitialDirectory: defaultPath && win32.dirname(defaultPath),
        FileName: defaultPath && win32.basename(defaultPath),
        Filter: filterText(filters),
      },
      result: 'FileNames',
    }),
  ask: (question) => {
    const { title, confirm, cancel, cancelIsDefault } = question
    const text = questionText(question)
    return powershell(QUESTION, { title, text, confirm, cancel, cancelIsDefault })
  },
  // A script error ends PowerShell with another code than 0, because errors are set to stop the
  // script. Cancelling is no error and arrives as null.
  answer(end) {
    if (end.code !== 0) throw dialogFailed(end)
    return JSON.parse(end.stdout)
  },
}
