import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import type { UploadJob, UploadPlanEntry } from '../../../../common/tiktok'
import { invokeTiktokHeldSave } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { isSameList } from '../../../kit/isSameList'
import { isSaved, saveInBackground } from '../../../project/backgroundSaves'
import { isHeldFile } from './heldFiles'
import { idsOf, isQueued } from './jobList'
import { JOBS } from './moveVideos'
import { takeBack } from './returnVideos'
import type { TikTokStore } from './tiktokStore'

type Waiting = UploadJob | UploadPlanEntry

const waitingIn = ({ jobs, plan }: TikTokStore): Waiting[] => [
  ...jobs.get().filter(isQueued),
  ...plan.get(),
]

/**
 * Puts back into their drafts what was to be replaced and was not: the user doesn't want it posted as it was. Nothing
 * of it is posted until they start it again.
 */
export async function takeBackOld(
  store: TikTokStore,
  isOld: (video: Waiting) => boolean,
): Promise<void> {
  const ids = new Set(idsOf(waitingIn(store).filter(isOld)))
  if (ids.size === 0) return
  await takeBack(store, [...ids])
  const text = i18n.t('exportWorkflow.replace.takenBack', { count: ids.size })
  toast.warning(text, { duration: Infinity, closeButton: true })
}

/**
 * Until the returned function is called, the disk knows which videos wait for a new file. `left` are those that still
 * did when the project was closed, or the application ended: nobody makes these files any more.
 */
export function followHeld(store: TikTokStore, left: string[]): () => void {
  const { id, dir } = store.project
  const held = createAtom(
    () => idsOf(waitingIn(store).filter(({ videoPath }) => isHeldFile(videoPath))),
    { compare: isSameList },
  )
  const save = () =>
    saveInBackground({
      projectDir: dir,
      name: 'tiktok-held',
      text: JSON.stringify(held.get()),
      store: (_, text) => invokeTiktokHeldSave(id, JSON.parse(text)),
    })
  async function endLeft() {
    await takeBackOld(store, (video) => left.includes(video.id))
    if (await isSaved(dir, JOBS)) save()
  }
  if (left.length > 0) inBackground(endLeft())
  const following = held.subscribe(save)
  return () => following.unsubscribe()
}
