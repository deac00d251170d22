import { readdir, stat, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { isNewer } from '../../../common/isNewer.mjs'
import { version } from '../../../package.json'
import { exists, removeIfPossible } from '../files'

const LONGEST_INSTALL_MS = 60 * 60_000

/**
 * Removes old updates, and what is left of an install that came to no end. An update that runs has
 * proved that it starts, and `scripts/start.cjs` doesn't give it up any more.
 */
export async function clearUpdates(updatesDir: string, runningDir: string) {
  for (const name of await readdir(updatesDir).catch(() => [])) {
    const folder = join(updatesDir, name)
    if (name === basename(runningDir)) {
      await writeFile(join(folder, '.started'), '')
    } else if (!isNewer(name, version)) {
      await removeIfPossible(folder)
    } else if (await exists(join(folder, '.failed'))) {
      // The rest of it keeps it from being offered again.
      await removeIfPossible(join(folder, 'node_modules'))
    } else if (!(await isReadyOrUnderWay(folder))) {
      await removeIfPossible(folder)
    }
  }
}

async function isReadyOrUnderWay(folder: string) {
  if (await exists(join(folder, '.ready'))) return true
  return Date.now() - (await stat(folder)).mtimeMs < LONGEST_INSTALL_MS
}
