import { once } from 'node:events'
import { dirname, resolve } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import type { Command, Programs } from './programs'

/** Opens an address or a folder with the given program, else with the user's choice for it. */
export async function openInSystem(target: string, program?: string) {
  const { default: open } = await import('open')
  const launcher = await open(target, program ? { app: { name: program } } : {}).catch((error) => {
    // Its other fields hold the address, which may be a secret, and errors end up in the log.
    throw new Error((error as Error).message)
  })
  // A launcher that opens nothing says so at once. Some stay for as long as the opened program runs.
  const ended = once(launcher, 'exit').then(([code, signal]) => code ?? signal)
  const code = launcher.exitCode ?? (await Promise.race([ended, setTimeout(1000, 0)]))
  if (code) throw new Error(`The system could not open it (code ${code}).`)
}

export const revealCommands: { [platform in NodeJS.Platform]?: (path: string) => Command } = {
  linux: (path) => ({
    program: 'dbus-send',
    args: [
      '--session',
      '--print-reply',
      '--dest=org.freedesktop.FileManager1',
      '/org/freedesktop/FileManager1',
      'org.freedesktop.FileManager1.ShowItems',
      `array:string:${pathToFileURL(path).href.replaceAll(',', '%2C')}`, // a comma parts two items
      'string:',
    ],
  }),
  darwin: (path) => ({ program: 'open', args: ['-R', path] }),
  // The Explorer wants quotes around the path alone; no path there holds a quote itself.
  win32: (path) => ({
    program: 'explorer.exe',
    args: [`/select,"${path.replaceAll('"', '')}"`],
    windowsVerbatimArguments: true,
    windowsHide: false, // it would hide the folder's window
  }),
}

/** Shows the item selected in the file manager, or else the folder that holds it. */
export async function reveal(programs: Programs, path: string) {
  const item = resolve(path)
  const command = revealCommands[process.platform]?.(item)
  const shown =
    command &&
    (await programs.run(command, { longestMs: 10_000 }).then(
      ({ code }) => code === 0 || process.platform === 'win32', // the Explorer always answers 1
      () => false,
    ))
  if (!shown) await openInSystem(dirname(item))
}
