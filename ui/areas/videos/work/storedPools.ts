/*
 * Saves a project's clip pools in the background and reads them back. Text that still waits to be
 * written wins over what the disk holds, so a project opened again at once does not show older
 * clips. Saving and loading must use the same name, or the waiting text would not be found.
 */
import type { StoredDraft } from '../../../../common/projects'
import type { MediaPools } from '../../../../common/videos'
import { invokeLoadPools, invokeSavePools } from '../../../client/ipcClient'
import { saveInBackground, unsavedText } from '../../../project/backgroundSaves'
import { orUnreadable, refuseNewer } from '../../../project/projectDraft'
import { restoredPools } from './pools'

const NAME = 'pools'

export const savePools = (projectDir: string, pools: MediaPools): void =>
  saveInBackground({
    projectDir,
    name: NAME,
    text: JSON.stringify(pools satisfies StoredDraft<'pools'>),
    store: (dir, latest) => invokeSavePools(dir, JSON.parse(latest)),
  })

/** The clips of a project as they were saved last, whether the disk has them yet or not. */
export async function loadPools(projectDir: string): Promise<MediaPools> {
  const unsaved = unsavedText(projectDir, NAME)
  // Only null sends the load to the disk. Waiting text is the JSON that `savePools` made, so it
  // has to be parsed here.
  const stored =
    unsaved === null
      ? await invokeLoadPools(projectDir).catch(orUnreadable(projectDir, NAME))
      : JSON.parse(unsaved)
  refuseNewer(projectDir, NAME, stored)
  return restoredPools(stored)
}
