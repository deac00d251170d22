import { Effect } from 'effect'
import { runProgram } from '../../../lib/programs/runProgram'
import { powershell } from '../../../shell/desktop/programs'

const LONGEST_CHANGE = '8 seconds'

/**
 * A window for tools (0x80) has no button, one for applications (0x40000) has. That has to change while it is
 * hidden; it comes back (4) without taking the keyboard.
 */
const SCRIPT = `
$windows = Add-Type -PassThru -Name Windows -Namespace Native -MemberDefinition '
  [DllImport("user32.dll")] public static extern int GetWindowLong(IntPtr window, int index);
  [DllImport("user32.dll")] public static extern int SetWindowLong(IntPtr window, int index, int value);
  [DllImport("user32.dll")] public static extern bool ShowWindow(IntPtr window, int how);'
$window = (Get-Process -Id $data.processId).MainWindowHandle
if ($window -eq [IntPtr]::Zero) { exit }
$old, $new = if ($data.hasButton) { 0x80, 0x40000 } else { 0x40000, 0x80 }
$style = ($windows::GetWindowLong($window, -20) -band -bnot $old) -bor $new
$windows::ShowWindow($window, 0) | Out-Null
$windows::SetWindowLong($window, -20, $style) | Out-Null
$windows::ShowWindow($window, 4) | Out-Null
`

/**
 * On Windows, a window out of sight would still have its button in the taskbar. One for the user needs it, for
 * Windows may refuse to bring it forward.
 */
export async function setTaskbarButton(processId: number | null, hasButton: boolean) {
  if (process.platform !== 'win32' || processId === null) return
  const { program, args, env } = powershell(SCRIPT, { processId, hasButton })
  const run = Effect.timeout(runProgram(program, args, { env }), LONGEST_CHANGE)
  await Effect.runPromise(Effect.ignore(run)) // posting goes on all the same
}
