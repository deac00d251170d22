import type { QueryClient } from '@tanstack/react-query'
import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { TikTokVideo } from '../../../../common/downloader'
import { fileProblemIn, isFailure } from '../../../../common/errors'
import {
  invokeTiktokDownloadCancel,
  invokeTiktokDownloadStart,
  invokeTiktokSiteAnswers,
  joinHostPath,
  onHostEvent,
} from '../../../client/ipcClient'
import { inBackground, reportError } from '../../../client/logging'
import { discardFlow, trackFlowCheckpoint, trackFlowStart } from '../../../online/trackFlow'
import { loadProjectSettings, saveProjectSettings } from '../../../project/projectDraft'
import type { News, ProjectWork, RunningWork } from '../../../project/work'
import { followJobs, newsOf } from '../../../project/workNews'
import { type Browsing, NOTHING_FOUND, selectChannel } from './browsing'
import {
  asCancelled,
  type DownloadJob,
  downloadFileName,
  downloadJobs,
  hasOwnId,
  isActive,
  jobsToKeep,
  MOST_JOBS,
} from './downloadJobs'
import { makeOfflinePauses } from './offlinePauses'
import { listSavedVideos } from './savedVideos'

export interface DownloadWork extends RunningWork {
  /** The latest first. */
  jobs: ReadonlyAtom<DownloadJob[]>
  /** How much has come of the video that is on its way, from 0 to 1; null while that is unknown. */
  arrived: ReadonlyAtom<number | null>
  /** Whether it, and all that come after it, wait for the internet connection. */
  isOffline: ReadonlyAtom<boolean>
  /** The ids of what was asked for since nothing was left to do. */
  run: ReadonlyAtom<readonly string[]>
  browsing: ReadonlyAtom<Browsing>
  actions: DownloadActions
}

interface DownloadActions {
  browse(to: Partial<Browsing>): void
  /** Selects all videos of the channel that are neither in the folder nor on their way to it. */
  selectAll(client: QueryClient, folder: string): void
  /** Adds the videos of a channel to what is still to come. */
  download(videos: TikTokVideo[], username: string, folder: string): void
  cancel(job: DownloadJob): void
  cancelAll(): void
  /** The user needs to know no more of what has come. */
  endRun(): void
  clearHistory(): void
}

/** By then it is not the connection that is missing, but the server of this one video. */
const MOST_TRIES_ONLINE = 5
const isTikTokThere = () => invokeTiktokSiteAnswers().catch(() => false)

/** The videos that a project gets from TikTok, one after the other, whatever screen the user is on. */
export const downloadWork: ProjectWork<DownloadWork> = {
  lossKey: 'tiktok.downloader.downloadStops',
  async start({ id, dir }) {
    const legacyKey = `quorvane:tiktok-download-jobs:${id}`
    const stored = await loadProjectSettings(dir, 'tiktok-downloads', downloadJobs, legacyKey)
    for (const { id, savePath } of stored.filter(isActive).filter(hasOwnId)) {
      inBackground(invokeTiktokDownloadCancel({ jobId: id, savePath }))
    }
    const jobs = createAtom(stored.map(asCancelled))
    const run = createAtom<readonly string[]>([])
    const arrived = createAtom<number | null>(null)
    const isOffline = createAtom(false)
    const pauses = makeOfflinePauses()
    addEventListener('online', pauses.startOver)
    const saving = jobs.subscribe((latest) =>
      saveProjectSettings(dir, 'tiktok-downloads', jobsToKeep(latest)),
    )
    const stopListening = onHostEvent(
      'tiktok:download_progress',
      ({ status, downloaded, total }) => {
        const isComing = status === 'downloading'
        arrived.set(isComing && total ? Math.min(1, downloaded / total) : null)
        if (isComing) isOffline.set(false)
      },
    )
    const browsing = createAtom(NOTHING_FOUND)
    const browse = (to: Partial<Browsing>) => browsing.set((now) => ({ ...now, ...to }))
    const actions: DownloadActions = {
      browse,
      selectAll(client, folder) {
        const choose = (videos: TikTokVideo[]) => missingIn(folder, videos, jobs.get())
        inBackground(selectChannel(client, browsing, choose))
      },
      ...actionsOn(jobs, run, isOffline, pauses),
    }
    const phase = createAtom(() => (jobs.get().some(isActive) ? 'busy' : 'idle'))
    const news = createAtom<News | null>(null)
    const stopFollowing = followJobs(phase, {
      onEnd() {
        const count = (status: DownloadJob['status']) =>
          jobs.get().filter((job) => run.get().includes(job.id) && job.status === status).length
        news.set(newsOf('downloaded', count('completed'), count('failed')))
      },
    })
    return {
      jobs,
      run,
      arrived,
      isOffline,
      browsing,
      actions,
      phase,
      news,
      stop() {
        stopFollowing()
        actions.cancelAll()
        browse({ selectingAll: null })
        removeEventListener('online', pauses.startOver)
        saving.unsubscribe()
        stopListening()
      },
    }
  },
}

/** Of these videos, those that are neither in the folder nor on their way to it. */
async function missingIn(folder: string, videos: TikTokVideo[], jobs: DownloadJob[]) {
  const saved = new Set(await listSavedVideos(folder).catch(() => []))
  const coming = new Set(jobs.filter(isActive).map(({ savePath }) => savePath))
  return videos.filter((video) => !saved.has(video.id) && !coming.has(pathOf(video, folder)))
}

const pathOf = (video: TikTokVideo, folder: string) => joinHostPath(folder, downloadFileName(video))

function actionsOn(
  jobs: Atom<DownloadJob[]>,
  run: Atom<readonly string[]>,
  isOffline: Atom<boolean>,
  pauses: ReturnType<typeof makeOfflinePauses>,
): Omit<DownloadActions, 'browse' | 'selectAll'> {
  const change = (next: (all: DownloadJob[]) => DownloadJob[]) => {
    const ids = new Set(run.get())
    jobs.set((all) => next(all).filter(({ id }, place) => place < MOST_JOBS || ids.has(id)))
  }
  const settle = (id: string, status: DownloadJob['status'], errorCode: string | null = null) =>
    change((all) => all.map((job) => (job.id === id ? { ...job, status, errorCode } : job)))
  const statusOf = (id: string) => jobs.get().find((job) => job.id === id)?.status

  /** Without an internet connection it tries until there is one, and all others wait behind it. */
  async function fetchVideo({ id, url, savePath }: DownloadJob) {
    settle(id, 'downloading')
    for (let tries = 1; statusOf(id) === 'downloading'; tries++) {
      try {
        await invokeTiktokDownloadStart({ jobId: id, url, savePath })
        settle(id, 'completed')
        trackFlowCheckpoint('tiktok_download', 'completed')
      } catch (error) {
        const isLost = isFailure(error, 'TikTokDownloadFailed') && error.reason === 'offline'
        const isOwn = !isLost || (tries >= MOST_TRIES_ONLINE && (await isTikTokThere()))
        if (statusOf(id) !== 'downloading') break
        if (isOwn) {
          settle(id, ...endOf(error))
          break
        }
        isOffline.set(true)
        await pauses.pass()
      }
    }
    isOffline.set(false)
    pauses.startOver()
  }

  function stopCurrent(id: string, queued?: number) {
    pauses.startOver()
    inBackground(invokeTiktokDownloadCancel({ jobId: id }))
    trackFlowCheckpoint('tiktok_download', 'abandoned', { via: 'cancel', queued })
  }

  let isWorking = false
  async function workOff() {
    if (isWorking) return
    isWorking = true
    trackFlowStart('tiktok_download', { videos: jobs.get().filter(isActive).length })
    const findNext = () => jobs.get().findLast(({ status }) => status === 'queued')
    for (let next = findNext(); next; next = findNext()) await fetchVideo(next)
    discardFlow('tiktok_download')
    isWorking = false
  }

  return {
    download(videos, username, folder) {
      const added = videos.map((video): DownloadJob => {
        const { id: videoId, title, cover, playUrl: url } = video
        const job = { videoId, username, title, cover, url, savePath: pathOf(video, folder) }
        return { id: crypto.randomUUID(), ...job, status: 'queued', errorCode: null }
      })
      const ids = added.map(({ id }) => id)
      run.set(jobs.get().some(isActive) ? [...run.get(), ...ids] : ids)
      change((all) => [...added.toReversed(), ...all])
      pauses.startOver()
      inBackground(workOff())
    },
    cancel({ id, status }) {
      if (status === 'queued') return change((all) => all.filter((job) => job.id !== id))
      if (statusOf(id) !== 'downloading') return
      settle(id, 'cancelled')
      stopCurrent(id)
    },
    cancelAll() {
      const queued = jobs.get().filter(isActive)
      if (queued.length === 0) return
      const current = queued.find(({ status }) => status === 'downloading')
      change((all) => all.map(asCancelled))
      if (current) stopCurrent(current.id, queued.length)
    },
    endRun: () => run.set([]),
    clearHistory: () => change((all) => all.filter(isActive)),
  }
}

/** What becomes of a video that didn't come. */
function endOf(error: unknown): [status: DownloadJob['status'], errorCode?: string] {
  if (isFailure(error, 'TikTokDownloadAborted')) {
    trackFlowCheckpoint('tiktok_download', 'abandoned', { via: 'cancel' })
    return ['cancelled']
  }
  // Without a reason, the site can't be reached although there may be a connection.
  const reason = isFailure(error, 'TikTokDownloadFailed')
    ? (error.reason ?? 'offline')
    : fileProblemIn(error)
  const errorCode = reason ?? 'TikTokDownloadFailed'
  reportError('tiktok_download_failed', error, { error_code: errorCode })
  trackFlowCheckpoint('tiktok_download', 'failed', { reason: errorCode })
  return ['failed', errorCode]
}
