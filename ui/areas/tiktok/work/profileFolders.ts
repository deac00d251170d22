import { text } from '../../../../common/checks'
import {
  invokeTiktokProfileCreateDir,
  invokeTiktokProfileDeleteDir,
} from '../../../client/ipcClient'
import { describeError, logWarn } from '../../../client/logging'
import { storedList } from '../../../kit/storedList'

/**
 * Folders that belong to no account: a sign-in goes on in them, or they have been left. A post may still
 * run in one, or the application may end before it is deleted, so the next start tries again.
 */
const strayFolders = storedList('tiktok-stray-folders', { entry: text })

function setStray(folder: string, isStray: boolean) {
  const others = strayFolders
    .of('')
    .get()
    .filter((other) => other !== folder)
  strayFolders.write('', isStray ? [...others, folder] : others)
}

export async function newProfileFolder(): Promise<string> {
  const folder = await invokeTiktokProfileCreateDir(crypto.randomUUID())
  setStray(folder, true)
  return folder
}

/** From now on the folder belongs to an account. */
export const keepFolder = (folder: string): void => setStray(folder, false)

/** Never fails, for nobody waits for it. */
export async function discardFolder(folder: string): Promise<void> {
  setStray(folder, true)
  try {
    await invokeTiktokProfileDeleteDir(folder)
    setStray(folder, false)
  } catch (error) {
    logWarn(`[tiktok:profiles] a folder is still there: ${describeError(error)}`)
  }
}

for (const folder of strayFolders.of('').get()) void discardFolder(folder)
