import { log } from '../../lib/log'
import type { Tray } from '../Shell'
import { type Command, type Programs, powershell } from './programs'

/** Each prints "open" for a click on the icon, or the number of the chosen menu entry. */
export const trayCommands: { [platform in NodeJS.Platform]?: (tray: Tray) => Command } = {
  linux: ({ icon, tooltip, menu }) => ({
    program: 'yad',
    args: [
      ...['--notification', '--listen', '--no-middle'],
      `--image=${icon}`,
      `--text=${tooltip}`,
      '--command=echo open',
      '--separator=\x1e',
      '--item-separator=\x1f',
      `--menu=${menu.map((entry, index) => (entry ? `${entry.label}\x1fecho ${index}` : '')).join('\x1e')}`,
    ],
    env: { GDK_BACKEND: 'x11' }, // Wayland has no tray of this kind; its X server passes the icon on
  }),
  win32: ({ icon, tooltip, menu }) =>
    powershell(TRAY_SCRIPT, { icon, tooltip, labels: menu.map((entry) => entry?.label ?? '-') }),
}

/** A menu entry "-" is a separator. */
const TRAY_SCRIPT = `
Add-Type -AssemblyName System.Windows.Forms, System.Drawing
$menu = New-Object System.Windows.Forms.ContextMenuStrip
for ($i = 0; $i -lt $data.labels.Count; $i++) {
  $entry = $menu.Items.Add($data.labels[$i])
  $entry.Tag = $i
  $entry.add_Click({ [Console]::Out.WriteLine($this.Tag) })
}
$bitmap = New-Object System.Drawing.Bitmap $data.icon
$icon = New-Object System.Windows.Forms.NotifyIcon
$icon.Icon = [System.Drawing.Icon]::FromHandle($bitmap.GetHicon())
$icon.Text = $data.tooltip
$icon.ContextMenuStrip = $menu
$icon.add_MouseClick({ if ($_.Button -eq 'Left') { [Console]::Out.WriteLine('open') } })
$icon.Visible = $true

$inputEnd = [Console]::OpenStandardInput().ReadAsync((New-Object byte[] 1), 0, 1)
$timer = New-Object System.Windows.Forms.Timer -Property @{ Interval = 500 }
$timer.add_Tick({ if ($inputEnd.IsCompleted) { [System.Windows.Forms.Application]::Exit() } })
$timer.Start()
[System.Windows.Forms.Application]::Run()
$icon.Dispose()
`

/** A program that can't show a tray ends within this time. */
const SETTLING_MS = 500

export function showTray(programs: Programs, tray: Tray): Promise<boolean> {
  const command = trayCommands[process.platform]?.(tray)
  if (!command) return Promise.resolve(false)
  return new Promise((resolve) => {
    const onLine = (line: string) =>
      line === 'open' ? tray.onClick() : tray.menu[Number(line)]?.onClick()
    programs.keep({ ...command, onLine }, (reason) => {
      log.warn('[tray] there is none:', reason)
      resolve(false)
    })
    setTimeout(() => resolve(true), SETTLING_MS)
  })
}
