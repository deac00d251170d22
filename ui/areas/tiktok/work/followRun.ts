import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import type { ActorRefFrom } from 'xstate'
import type { UploadProgress } from '../../../../common/tiktok'
import { isUnderWay } from '../../../../common/tiktok/outcome'
import {
  invokeTiktokHeldList,
  invokeTiktokWindowNotify,
  onHostEvent,
} from '../../../client/ipcClient'
import { describeError, inBackground, logError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { isSaved } from '../../../project/backgroundSaves'
import { withOnlyAccount } from './draftActions'
import { followDay, renewTimes } from './followDay'
import { followFiles } from './followFiles'
import { heldFiles } from './heldFiles'
import { followHeld } from './heldVideos'
import { currentOf, withJobChange } from './jobList'
import { loadJobs } from './loadJobs'
import { JOBS, keepJobs } from './moveVideos'
import { isPutOff, setPutOff } from './putOff'
import { returnVideos, takeAllBack } from './returnVideos'
import { followStarted } from './startedVideos'
import { tellRestored } from './tellRestored'
import { knowProfiles, listProfiles } from './tiktokProfiles'
import { learn, type TikTokStore } from './tiktokStore'
import type { uploadMachine } from './uploadMachine'

const LOOK_EVERY_MS = 20_000

/**
 * Has everything posted that is due, as soon as all is known that decides on it, and until the returned
 * function is called. What can't be read is tried again.
 */
export function followRun(store: TikTokStore, run: ActorRefFrom<typeof uploadMachine>) {
  let isStopped = false
  let stopKeeping = () => {}

  async function begin() {
    await knowProfiles()
    await loadJobs(store)
    const left = await invokeTiktokHeldList(store.project.id)
    renewTimes(store, 0, Date.now())
    learn(store, (all) => withOnlyAccount(store, all)) // to open a project is no reason to save it
    if (isStopped) return
    const ends = [
      keepJobs(store),
      followHeld(store, left),
      followStarted(store),
      followFiles(store),
    ]
    stopKeeping = () => {
      for (const end of ends) end()
    }
    store.isReady.set(true)
    inBackground(tellRestored())
    inBackground(returnVideos(store))
    if (isPutOff(store.project.id)) inBackground(takeBackPutOff(store))
    run.send({ type: 'REHYDRATE' })
  }

  let isLooking = false
  async function look() {
    if (isLooking) return
    isLooking = true
    try {
      if (!store.isReady.get()) await begin()
      if (isStopped) return
      store.drafts.set((all) => withOnlyAccount(store, all))
      await followDay(store).finally(() => run.send({ type: 'START' }))
    } catch (error) {
      logError(`[tiktok:queue] ${describeError(error)}`)
    } finally {
      isLooking = false
    }
  }

  void look()
  const timer = setInterval(look, LOOK_EVERY_MS)
  const accounts = createAtom(() => listProfiles()).subscribe(look)
  const held = heldFiles.subscribe(look)
  const stopHearing = onHostEvent('tiktok:upload_progress', (told) => noteProgress(store, told))
  return () => {
    isStopped = true
    clearInterval(timer)
    accounts.unsubscribe()
    held.unsubscribe()
    stopHearing()
    stopKeeping()
  }
}

/** The user wants to start it themselves. */
async function takeBackPutOff(store: TikTokStore) {
  const { id, dir } = store.project
  if (await takeAllBack(store)) {
    const description = i18n.t('tools.tiktokWorkflow.name') // they may be in another tool
    toast.info(i18n.t('tiktok.uploader.takenBack'), { description })
  }
  if (await isSaved(dir, JOBS)) setPutOff(id, false)
}

/** How a job ends is said by the answer to its request alone. */
function noteProgress(store: TikTokStore, { jobId, status, ...told }: UploadProgress) {
  const { jobs, progress, asksPerson } = store
  const current = currentOf(jobs.get())
  if (current?.id !== jobId) return
  const isGoingOn = isUnderWay({ status })
  const isAsked = isGoingOn && told.errorCode === 'TikTokPersonNeeded'
  if (isAsked && !asksPerson.get()) {
    // Some systems leave the window behind the one in which the user is typing.
    const body = i18n.t('tiktok.uploader.asksPerson')
    inBackground(invokeTiktokWindowNotify(jobId, current.profileLabel, body))
  }
  asksPerson.set(isAsked)
  if (!isGoingOn) return
  progress.set(told.progress)
  jobs.set((all) =>
    currentOf(all)?.status === status ? all : withJobChange(all, jobId, { status }),
  )
}
