import { Effect } from 'effect'
import { runProgram } from '../../../lib/programs/runProgram'
import { powershell } from '../../../shell/desktop/programs'

/**
 * Makes the window one for tools, which has no button. That has to happen while it is hidden; it comes
 * back (4) without taking the keyboard.
 */
const SCRIPT = `
$windows = Add-Type -PassThru -Name Windows -Namespace Native -MemberDefinition '
  [DllImport("user32.dll")] public static extern int GetWindowLong(IntPtr window, int index);
  [DllImport("user32.dll")] public static extern int SetWindowLong(IntPtr window, int index, int value);
  [DllImport("user32.dll")] public static extern bool ShowWindow(IntPtr window, int how);'
$window = (Get-Process -Id $data).MainWindowHandle
if ($window -eq [IntPtr]::Zero) { exit }
$style = ($windows::GetWindowLong($window, -20) -band -bnot 0x40000) -bor 0x80
$windows::ShowWindow($window, 0) | Out-Null
$windows::SetWindowLong($window, -20, $style) | Out-Null
$windows::ShowWindow($window, 4) | Out-Null
`

/** On Windows, a window out of sight would still have its button in the taskbar. */
export async function leaveTaskbar(processId: number | null) {
  if (process.platform !== 'win32' || processId === null) return
  const { program, args, env } = powershell(SCRIPT, processId)
  await Effect.runPromise(Effect.ignore(runProgram(program, args, { env })))
}
