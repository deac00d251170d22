import { readFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { Effect } from 'effect'
import { PRODUCT_NAME } from '../../common/product'
import { runProgram } from '../lib/programs/runProgram'
import { inScratchFolder } from '../lib/scratch'
import { tryIo } from '../lib/tryIo'

type UserFolder = 'Documents' | 'Downloads'

const WINDOWS_NAMES = { Documents: 'Personal', Downloads: '{374DE290-123F-4565-9164-39C4925E467B}' }

/** The application's own folder for this user. */
export function appDataFolder() {
  const { env, platform } = process
  const home = homedir()
  if (platform === 'win32') return join(env.APPDATA ?? join(home, 'AppData/Roaming'), PRODUCT_NAME)
  if (platform === 'darwin') return join(home, 'Library/Application Support', PRODUCT_NAME)
  return join(env.XDG_CONFIG_HOME ?? join(home, '.config'), PRODUCT_NAME)
}

/** One of the user's folders, which may have another name or place than usual. */
export async function userFolder(name: UserFolder): Promise<string> {
  const place = process.platform === 'win32' ? fromRegistry(name) : fromXdgSettings(name)
  return (await place.catch(() => null)) ?? join(homedir(), name)
}

const REGISTRY_KEY =
  'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders'

/** From a file, because what `reg` prints lacks letters such as those of "Tài liệu". */
async function fromRegistry(name: UserFolder) {
  const exported = inScratchFolder('registry', (folder) => {
    const file = join(folder, 'folders.reg')
    const run = runProgram('reg', ['export', REGISTRY_KEY, file])
    return run.pipe(Effect.andThen(tryIo(() => readFile(file, 'utf16le'))))
  })
  const value = exportedValue(await Effect.runPromise(exported), WINDOWS_NAMES[name])
  return value?.replace(/%([^%]+)%/g, (whole, variable) => process.env[variable] ?? whole)
}

/** A text stands in quotes; one with variables is written as its bytes, over several lines. */
export function exportedValue(exported: string, name: string): string | undefined {
  const lines = exported.replaceAll('\\\r\n  ', '').split('\r\n')
  const value = lines.find((line) => line.startsWith(`"${name}"=`))?.slice(name.length + 3)
  if (!value?.startsWith('hex')) return value && JSON.parse(value)
  const bytes = Buffer.from(value.replace(/^.*:|,/g, ''), 'hex')
  return bytes.toString('utf16le').replace('\0', '')
}

async function fromXdgSettings(name: UserFolder) {
  const config = process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config')
  const settings = await readFile(join(config, 'user-dirs.dirs'), 'utf8')
  const key = name === 'Documents' ? 'DOCUMENTS' : 'DOWNLOAD'
  const value = new RegExp(`^XDG_${key}_DIR="(.+)"`, 'm').exec(settings)?.[1]
  return value?.replace(/^\$HOME/, homedir())
}
