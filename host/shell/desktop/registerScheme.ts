import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { PRODUCT_NAME } from '../../../common/product'
import { log } from '../../lib/log'
import type { Command, Programs } from './programs'

/** Makes links of the scheme start `launchCommand` with the link as its last argument. */
export async function registerScheme(programs: Programs, scheme: string, launchCommand: string[]) {
  try {
    if (process.platform === 'linux') await registerOnLinux(programs, scheme, launchCommand)
    else if (process.platform === 'win32') {
      for (const command of registryCommands(scheme, launchCommand))
        await succeed(programs, command)
    } else log.info(`[links] ${scheme} links need an installed application bundle here`)
  } catch (error) {
    log.warn(`[links] ${scheme} links will not open the application`, error)
  }
}

async function succeed(programs: Programs, command: Command) {
  const { code, stderr } = await programs.run(command)
  if (code !== 0) throw new Error(`${command.program} ended with ${code}: ${stderr.trim()}`)
}

async function registerOnLinux(programs: Programs, scheme: string, launchCommand: string[]) {
  const dataHome = process.env.XDG_DATA_HOME || join(homedir(), '.local', 'share')
  const folder = join(dataHome, 'applications')
  const file = join(folder, `${scheme}.desktop`)
  const entry = desktopEntry(scheme, launchCommand)
  if ((await readFile(file, 'utf8').catch(() => null)) === entry) return
  await mkdir(folder, { recursive: true })
  await writeFile(file, entry)
  await succeed(programs, {
    program: 'xdg-mime',
    args: ['default', `${scheme}.desktop`, `x-scheme-handler/${scheme}`],
  })
}

export const desktopEntry = (scheme: string, launchCommand: string[]) => `[Desktop Entry]
Type=Application
Name=${PRODUCT_NAME}
Exec=${launchCommand.map(desktopArgument).join(' ')} %u
MimeType=x-scheme-handler/${scheme};
NoDisplay=true
`

/**
 * Escaped twice, as the format asks: as an argument in quotes, then as a text of the file. A plain
 * one stands bare, because not every opener understands the quotes.
 */
const desktopArgument = (argument: string) =>
  /^[\w./-]+$/.test(argument)
    ? argument
    : `"${argument.replace(/["`$\\]/g, '\\$&').replaceAll('%', '%%')}"`.replaceAll('\\', '\\\\')

export function registryCommands(scheme: string, launchCommand: string[]): Command[] {
  const key = `HKCU\\Software\\Classes\\${scheme}`
  const commandLine = [...launchCommand, '%1'].map((part) => `"${part}"`).join(' ')
  return [
    ['add', key, '/ve', '/d', `URL:${PRODUCT_NAME}`, '/f'],
    ['add', key, '/v', 'URL Protocol', '/f'],
    ['add', `${key}\\shell\\open\\command`, '/ve', '/d', commandLine, '/f'],
  ].map((args) => ({ program: 'reg.exe', args }))
}
