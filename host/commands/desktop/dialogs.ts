/*
 * Wraps the desktop's dialog with the store of last folders: the start folder is looked up before
 * it is shown, and the folder of the first chosen path is stored afterwards.
 */
import type { OpenDialogOptions } from '../../../common/dialogs'
import type { Desktop } from '../../shell/Shell'
import {
  dirToOpen,
  kindsOfFilters,
  readLastPickDirs,
  withPicked,
  writeLastPickDirs,
} from './lastPickDirs'

/** Lets the user choose files or folders; files start where such a file was last taken from. */
export async function openDialog(
  desktop: Desktop,
  appDataDir: string,
  { title, directory = false, multiple = false, filters = [], defaultPath }: OpenDialogOptions,
): Promise<string | string[] | null> {
  // A function, so that the store is read only if its folder is needed.
  const lastFolder = async () =>
    dirToOpen(await readLastPickDirs(appDataDir), kindsOfFilters(filters))

  const paths = await desktop.openDialog({
    title,
    directory,
    multiple,
    filters: directory ? undefined : filters,
    startFolder: defaultPath ?? (directory ? undefined : await lastFolder()),
  })
  if (!paths) return null

  const [first] = paths
  if (first && !directory) {
    // Read again, since another dialog may have stored its pick while this one was open.
    const dirs = await readLastPickDirs(appDataDir)
    await writeLastPickDirs(appDataDir, withPicked(dirs, first, Date.now()))
  }
  return multiple ? paths : (first ?? null)
}
