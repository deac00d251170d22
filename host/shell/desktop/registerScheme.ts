import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { PRODUCT_NAME } from '../../../common/product'
import { writeFileAtomic } from '../../lib/atomicFile'
import { log } from '../../lib/log'
import type { Command, Programs } from './programs'

/** Makes links of the scheme start `launchCommand` with the link as its last argument. */
export async function registerScheme(programs: Programs, scheme: string, launchCommand: string[]) {
  try {
    if (process.platform === 'linux') await registerOnLinux(programs, scheme, launchCommand)
    else if (process.platform === 'win32') {
      for (const command of registryCommands(scheme, launchCommand))
        await succeed(programs, command)
    } else if (process.platform === 'darwin') await registerOnMac(programs, scheme, launchCommand)
  } catch (error) {
    log.warn(`[links] ${scheme} links will not open the application`, error)
  }
}

async function succeed(programs: Programs, command: Command) {
  const { code, stderr } = await programs.run(command)
  if (code !== 0) throw new Error(`${command.program} ended with ${code}: ${stderr.trim()}`)
}

/** Not every opener understands an entry with quotes, so it names a script, which has the command. */
async function registerOnLinux(programs: Programs, scheme: string, launchCommand: string[]) {
  const dataHome = process.env.XDG_DATA_HOME || join(homedir(), '.local', 'share')
  const folder = join(dataHome, 'applications')
  await mkdir(folder, { recursive: true })
  const script = join(folder, `${scheme}.sh`)
  await writeFileAtomic(script, `exec ${launchCommand.map(shellWord).join(' ')} "$@"\n`)

  const file = join(folder, `${scheme}.desktop`)
  const entry = desktopEntry(scheme, script)
  if ((await readFile(file, 'utf8').catch(() => null)) === entry) return
  await writeFile(file, entry)
  await succeed(programs, {
    program: 'xdg-mime',
    args: ['default', `${scheme}.desktop`, `x-scheme-handler/${scheme}`],
  })
}

/** There a link is an event, which only an application of the system receives; so it gets a small one. */
async function registerOnMac(programs: Programs, scheme: string, launchCommand: string[]) {
  const folder = join(homedir(), 'Library/Application Support', PRODUCT_NAME)
  const app = join(folder, 'Links.app')
  await mkdir(folder, { recursive: true })
  await rm(app, { recursive: true, force: true })
  for (const command of appletCommands(app, scheme, launchCommand)) await succeed(programs, command)
}

export function appletCommands(app: string, scheme: string, launchCommand: string[]): Command[] {
  const launch = JSON.stringify(`${launchCommand.map(shellWord).join(' ')} `)
  const script = [
    'on open location link',
    `do shell script ${launch} & quoted form of link & " >/dev/null 2>&1 &"`,
    'end open location',
  ]
  const urlTypes = [{ CFBundleURLName: PRODUCT_NAME, CFBundleURLSchemes: [scheme] }]
  const set = (key: string, type: string, value: string) => ({
    program: 'plutil',
    args: ['-replace', key, type, value, `${app}/Contents/Info.plist`],
  })
  return [
    { program: 'osacompile', args: ['-o', app, ...script.flatMap((line) => ['-e', line])] },
    set('CFBundleIdentifier', '-string', `${scheme}.links`),
    set('CFBundleURLTypes', '-json', JSON.stringify(urlTypes)),
    set('LSUIElement', '-bool', 'true'),
    { program: 'codesign', args: ['--force', '--sign', '-', app] }, // it was signed without these
    { program: LAUNCH_SERVICES, args: ['-f', app] },
  ]
}

const LAUNCH_SERVICES =
  '/System/Library/Frameworks/CoreServices.framework/Frameworks/LaunchServices.framework/Support/lsregister'

const shellWord = (text: string) => `'${text.replaceAll("'", "'\\''")}'`

export const desktopEntry = (scheme: string, script: string) => `[Desktop Entry]
Type=Application
Name=${PRODUCT_NAME}
Exec=/bin/sh ${desktopArgument(script)} %u
MimeType=x-scheme-handler/${scheme};
NoDisplay=true
`

/** Escaped twice, as the format asks: as an argument in quotes, then as a text of the file. */
const desktopArgument = (argument: string) =>
  /^[\w./-]+$/.test(argument)
    ? argument
    : `"${argument.replace(/["`$\\]/g, '\\$&').replaceAll('%', '%%')}"`.replaceAll('\\', '\\\\')

export function registryCommands(scheme: string, launchCommand: string[]): Command[] {
  const key = `HKCU\\Software\\Classes\\${scheme}`
  const commandLine = [...launchCommand, '%1'].map(windowsArgument).join(' ')
  return [
    ['add', key, '/ve', '/d', `URL:${PRODUCT_NAME}`, '/f'],
    ['add', key, '/v', 'URL Protocol', '/f'],
    ['add', `${key}\\shell\\open\\command`, '/ve', '/d', commandLine, '/f'],
  ].map((args) => ({ program: 'reg.exe', args }))
}

/** A path has no quotes there; but the folder of a drive ends with a backslash, which would escape one. */
const windowsArgument = (argument: string) => `"${argument.replace(/\\+$/, '$&$&')}"`
