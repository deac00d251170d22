import { createAtom, type ReadonlyAtom, useAtom } from '@xstate/store-react'
import { createActor } from 'xstate'
import type { UploadJob } from '../../../../common/tiktok'
import { watchFiles } from '../../../project/watchFiles'
import {
  type News,
  type Phase,
  type ProjectWork,
  type RunningWork,
  useWork,
  workIn,
} from '../../../project/work'
import { followJobs, newsOf } from '../../../project/workNews'
import { activeProfileId, draftActionsOn, measure } from './draftActions'
import { followRun } from './followRun'
import { idsOf, isFinished, isQueued } from './jobList'
import { keepDrafts, loadStore } from './keptDrafts'
import { runActionsOn } from './runActions'
import { outlookOf, stateOf } from './stateOf'
import { knowProfiles } from './tiktokProfiles'
import type { Outlook, TikTokActions, TikTokState, VideoPlace } from './tiktokState'
import type { TikTokStore } from './tiktokStore'
import { runOf, uploadMachine } from './uploadMachine'
import { videoPlace } from './videoPlace'
import { type Holds, waitOf, waitOfAll } from './waits'

export interface TikTokWork extends RunningWork {
  state: ReadonlyAtom<TikTokState>
  /** By accounts. */
  outlook: ReadonlyAtom<Record<string, Outlook>>
  actions: TikTokActions
  /** Read again whenever `state` has changed. The key is that of `sourceKeyOfFile`. */
  placeOf(profileId: string, video: { path: string; sourceKey: string | null }): VideoPlace
}

/** For what waits longer, nobody keeps the application open. */
const SOON_MS = 20 * 60_000

/** A project's videos that go to TikTok, whatever screen the user is on. */
export const tiktokWork: ProjectWork<TikTokWork> = {
  lossKey: 'tiktok.uploader.runStops',
  async start(project) {
    const store = await loadStore(project)
    const { drafts, jobs } = store
    const run = createActor(uploadMachine, { input: store })
    run.subscribe((snapshot) => store.run.set(runOf(snapshot)))
    run.start()
    const phase = createAtom(() => phaseOf(store))
    const news = createAtom<News | null>(null)
    let endedBefore: UploadJob[] = []
    const videos = createAtom(() => Object.values(drafts.get()).flatMap(({ videos }) => videos))
    const ends = [
      keepDrafts(store),
      watchFiles(videos, { measure: (path) => measure(store, path) }),
      followRun(store, run),
      () => run.stop(),
      followJobs(phase, {
        onBegin: () => (endedBefore = jobs.get().filter(isFinished)),
        onEnd: () => news.set(newsOfPosts(jobs.get(), endedBefore)),
      }),
    ]
    return {
      state: createAtom(() => stateOf(store)),
      outlook: createAtom(() => outlookOf(store)),
      placeOf: (profileId, video) => videoPlace(store, profileId, video),
      actions: { ...draftActionsOn(store), ...runActionsOn(store, (event) => run.send(event)) },
      phase,
      news,
      goesOnKey: createAtom(() => (hasWaiting(store) ? 'tiktok.uploader.runGoesOn' : null)),
      stop() {
        for (const end of ends) end()
      },
    }
  },
}

const hasWaiting = ({ jobs, plan }: TikTokStore) =>
  plan.get().length > 0 || !jobs.get().every(isFinished)

function phaseOf(store: TikTokStore): Phase {
  const { isReady, jobs, holds, now } = store
  const waiting = jobs.get().filter((job) => !isFinished(job))
  const isSoon = (job: UploadJob) => !waitsLong(holds.get(), job, now.get())
  if (waiting.some((job) => !isQueued(job) || isSoon(job))) return 'busy'
  return hasWaiting(store) || !isReady.get() ? 'settling' : 'idle'
}

/** Of those that have ended since. */
function newsOfPosts(jobs: UploadJob[], endedBefore: UploadJob[]) {
  const before = new Set(idsOf(endedBefore))
  const count = (status: UploadJob['status']) =>
    jobs.filter((job) => job.status === status && !before.has(job.id)).length
  return newsOf('posted', count('completed'), count('failed'))
}

const waitsLong = (holds: Holds, { profileId }: UploadJob, now: number) =>
  [waitOf(holds, profileId, now), waitOfAll(holds, now)].some(
    (wait) => wait && wait.pause > SOON_MS,
  )

/**
 * For files that took long to arrive: their project may be closed by now, or open once more. Without an
 * account they are for the one that the user composes for.
 */
export async function handVideosOn(
  projectDir: string,
  paths: string[],
  profileId?: string,
): Promise<void> {
  const open = workIn(projectDir, tiktokWork)
  if (open) return open.actions.addVideos(profileId ?? open.state.get().activeProfileId, paths)
  await knowProfiles()
  const store = await loadStore({ id: '', dir: projectDir })
  const stopSaving = keepDrafts(store)
  await draftActionsOn(store).addVideos(profileId ?? activeProfileId(store), paths)
  stopSaving()
}

/** What is to be posted from the open project, and what can be done with it. */
export function useTikTokWork(): TikTokState & Pick<TikTokWork, 'actions' | 'placeOf'> {
  const { state, actions, placeOf } = useWork(tiktokWork)
  return { ...useAtom(state), actions, placeOf }
}

/** What the next start gives to each account. */
export const useOutlook = (): Record<string, Outlook> => useAtom(useWork(tiktokWork).outlook)
