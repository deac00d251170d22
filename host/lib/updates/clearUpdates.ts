import { readdir } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { isNewer } from '../../../common/isNewer.mjs'
import { version } from '../../../package.json'
import { exists, removeIfPossible } from '../files'

/** Removes the updates that will not be started any more: old ones, and what a killed install left. */
export async function clearUpdates(updatesDir: string, runningDir: string) {
  const isStarted = async (name: string) =>
    isNewer(name, version) && (await exists(join(updatesDir, name, '.ready')))
  for (const name of await readdir(updatesDir).catch(() => [])) {
    if (name === basename(runningDir) || (await isStarted(name))) continue
    await removeIfPossible(join(updatesDir, name))
  }
}
