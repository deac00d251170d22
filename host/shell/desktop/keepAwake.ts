import { PRODUCT_NAME } from '../../../common/product'
import { log } from '../../lib/log'
import { type Command, type Programs, powershell } from './programs'

/** Each holds off suspension for as long as it runs; the display may still sleep. */
export const keepAwakeCommands: { [platform in NodeJS.Platform]?: Command } = {
  linux: {
    program: 'systemd-inhibit',
    args: ['--what=sleep', '--mode=block', `--who=${PRODUCT_NAME}`, '--why=Uploading', 'cat'],
  },
  darwin: { program: 'caffeinate', args: ['-i', 'cat'] },
  // ES_CONTINUOUS and ES_SYSTEM_REQUIRED; they hold while this thread lives.
  win32: powershell(`
$power = Add-Type -PassThru -Name Power -Namespace Native -MemberDefinition '
  [DllImport("kernel32.dll")] public static extern uint SetThreadExecutionState(uint flags);'
$power::SetThreadExecutionState([uint32]2147483649) | Out-Null
[Console]::In.ReadToEnd() | Out-Null
`),
}

export function keepAwake(programs: Programs): () => void {
  const onEnd = (reason: string) =>
    log.warn('[power] the computer may suspend while the application works:', reason)
  const command = keepAwakeCommands[process.platform]
  if (command) return programs.keep(command, onEnd)
  onEnd('not known on this platform')
  return () => {}
}
