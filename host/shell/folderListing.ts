import { readdir } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, resolve } from 'node:path'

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
  return {
    folder,
    parent: dirname(folder) === folder ? null : dirname(folder),
    folders: shown.filter((entry) => entry.isDirectory()).map((entry) => entry.name),
    files: shown.filter((entry) => entry.isFile()).map((entry) => entry.name),
  }
}
