import { rmSync } from 'node:fs'
import { mkdir, readdir, stat, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { isNewer } from '../../../common/isNewer.mjs'
import { version } from '../../../package.json'
import { exists, removeIfPossible } from '../files'
import { isRunning } from '../scratch'

const LONGEST_INSTALL_MS = 60 * 60_000

/** A folder with a file for each process that runs the update, named after its id. */
const USERS = '.started'

/**
 * Removes old updates, and what is left of an install that came to no end. An update that runs has
 * proved that it starts, and `scripts/start.cjs` doesn't give it up any more.
 */
export async function clearUpdates(updatesDir: string, runningDir: string) {
  for (const name of await readdir(updatesDir).catch(() => [])) {
    const folder = join(updatesDir, name)
    if (name === basename(runningDir)) {
      const user = join(folder, USERS, String(process.pid))
      await mkdir(join(folder, USERS), { recursive: true })
      await writeFile(user, '')
      process.once('exit', () => rmSync(user, { force: true }))
    } else if (!isNewer(name, version)) {
      if (!(await isInUse(folder))) await removeIfPossible(folder)
    } else if (await exists(join(folder, '.failed'))) {
      // The mark keeps it from being offered again.
      const rest = (await readdir(folder)).filter((entry) => entry !== '.failed')
      for (const entry of rest) await removeIfPossible(join(folder, entry))
    } else if (!(await isReadyOrUnderWay(folder))) {
      await removeIfPossible(folder)
    }
  }
}

/** By an application on another data folder. The one before this update only waits for its end. */
async function isInUse(folder: string) {
  const users = await readdir(join(folder, USERS)).catch(() => [])
  return users.map(Number).some((id) => id !== process.ppid && isRunning(id))
}

async function isReadyOrUnderWay(folder: string) {
  if (await exists(join(folder, '.ready'))) return true
  return Date.now() - (await stat(folder)).mtimeMs < LONGEST_INSTALL_MS
}
