import type { Dirent } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join, resolve } from 'node:path'

/** What the drawn file dialog shows of one folder. */
export interface FolderListing {
  folder: string
  /** Null at the top. */
  parent: string | null
  folders: string[]
  files: string[]
}

/** Lists the user's own folder when none is named. */
export async function listFolder(wanted: string | null): Promise<FolderListing> {
  const folder = resolve(wanted ?? homedir())
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => [])
  const shown = entries
    .filter((entry) => !entry.name.startsWith('.'))
    .sort((one, other) => one.name.localeCompare(other.name, undefined, { numeric: true }))
  const found = await Promise.all(shown.map(behindLink))
  return {
    folder,
    parent: dirname(folder) === folder ? null : dirname(folder),
    folders: shown.filter((_, index) => found[index]?.isDirectory()).map(({ name }) => name),
    files: shown.filter((_, index) => found[index]?.isFile()).map(({ name }) => name),
  }
}

/** The user's "Videos" may be a link to a larger disk. */
const behindLink = (entry: Dirent) =>
  entry.isSymbolicLink() ? stat(join(entry.parentPath, entry.name)).catch(() => null) : entry
