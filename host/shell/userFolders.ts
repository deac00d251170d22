import { readFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { PRODUCT_NAME } from '../../common/product'
import { readRegistry } from './readRegistry'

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

async function fromRegistry(name: UserFolder) {
  const key = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders'
  const value = await readRegistry(key, WINDOWS_NAMES[name])
  return value?.replace(/%([^%]+)%/g, (whole, variable) => process.env[variable] ?? whole)
}

async function fromXdgSettings(name: UserFolder) {
  const config = process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config')
  const settings = await readFile(join(config, 'user-dirs.dirs'), 'utf8')
  const key = name === 'Documents' ? 'DOCUMENTS' : 'DOWNLOAD'
  const value = new RegExp(`^XDG_${key}_DIR="(.+)"`, 'm').exec(settings)?.[1]
  return value?.replace(/^\$HOME/, homedir())
}
