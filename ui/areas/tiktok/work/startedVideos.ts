import { createAtom } from '@xstate/store-react'
import type {
  Post,
  StartedVideo,
  StartedVideos,
  UploadJob,
  UploadPlanEntry,
} from '../../../../common/tiktok'
import { isUnderWay, mayBeOnTikTok, outcomeOf } from '../../../../common/tiktok/outcome'
import { invokeTiktokStartedList, invokeTiktokStartedSave } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { saveInBackground } from '../../../project/backgroundSaves'
import { isFinished } from './jobList'
import { findProfile } from './tiktokProfiles'
import type { TikTokStore } from './tiktokStore'

// Each computer has its own queue. So the project itself says which videos were started on any of them, until they
// come back to their draft. The project may be in a folder that a program keeps alike on all of them. A copy comes late
// there, and of a file that two have written only one is left. So each writes its own, and posts nothing before the
// others had time to learn of it.

export const STARTED = 'tiktok-started'
/** So long a copy of the folder may take. */
const LATE_MS = 2 * 60_000
/** The project is looked at more often than this, unless the computer sleeps. */
export const ASLEEP_MS = 90_000

/** For posts that are started now (`startedAt`). */
export const startOfNow = (): number => Date.now() + Math.random()

/** Learns what other computers have started since. */
export async function readStarted({ started, project }: TikTokStore): Promise<void> {
  const read = await invokeTiktokStartedList(project.dir)
  started.set(({ here, videos }) => {
    const own = videos[here] ?? read.videos[read.here] ?? {} // the page has the latest of this one
    return { ...read, videos: { ...read.videos, [read.here]: own } }
  })
}

const stageOf = (post: UploadJob | UploadPlanEntry): StartedVideo['stage'] => {
  if (!('status' in post)) return 'waiting'
  if (isUnderWay(post)) return 'underWay'
  if (mayBeOnTikTok(post)) return 'posted'
  return isFinished(post) ? 'back' : 'waiting'
}

/** Tells the other computers what becomes of videos in the queue and the plan of this one. */
export function followStarted(store: TikTokStore): () => void {
  const posts = createAtom(() => [...store.jobs.get(), ...store.plan.get()])
  const note = (latest: (UploadJob | UploadPlanEntry)[]) => {
    const { here, videos, earlier } = store.started.get()
    const own = videos[here] ?? {}
    const changes = latest.flatMap((post) => {
      const { id, profileId, startedKey: key, startedAt } = post
      const before = own[id]
      const isOfOther = 'status' in post && outcomeOf(post) === 'elsewhere' && !before
      const stage = stageOf(post)
      if (isOfOther || stage === (before?.stage ?? (id in earlier ? null : 'back'))) return []
      const username = findProfile(profileId)?.username ?? before?.username
      // The clock of another computer may have been ahead.
      const now = Math.max(Date.now(), (earlier[id]?.at ?? 0) + 1)
      const known = before && before.stage !== 'back' ? before.at : now
      return [
        [id, { at: stage === 'back' ? now : (startedAt ?? known), key, username, stage }] as const,
      ]
    })
    if (changes.length > 0) save(store, { ...own, ...Object.fromEntries(changes) })
  }
  inBackground(tellOpening(store))
  note(posts.get())
  const following = posts.subscribe(note)
  return () => following.unsubscribe()
}

/** From then on, others reckon with this computer. A project that can't be written may be looked at all the same. */
async function tellOpening({ started, project }: TikTokStore) {
  const { here, videos } = started.get()
  await invokeTiktokStartedSave(project.dir, videos[here] ?? {})
}

function save({ started, project }: TikTokStore, own: StartedVideos) {
  started.set((all) => ({ ...all, videos: { ...all.videos, [all.here]: own } }))
  saveInBackground({
    projectDir: project.dir,
    name: STARTED,
    text: JSON.stringify(own),
    store: (dir, text) => invokeTiktokStartedSave(dir, JSON.parse(text)),
  })
}

/** Where a video was started, on any computer: the very one, or another with its file. */
export function startOf(
  { starts }: TikTokStore,
  { id = '', sourceKey }: { id?: string; sourceKey: string | null },
): StartedVideo | undefined {
  const { ofId, ofFile } = starts.get()
  return ofId(id) ?? ofFile(sourceKey)
}

/** When other computers know that a video was started here, so that it may be posted. */
export function knownAt(
  { started, now, hearsSince, takenUpAt }: TikTokStore,
  { id }: Post,
): number {
  const { here, videos, isShared } = started.get()
  const current = Date.now()
  if (!isShared && current > takenUpAt.get() + LATE_MS) return 0
  const since = current - now.get() > ASLEEP_MS ? current : hearsSince.get()
  const at = videos[here]?.[id]?.at ?? current
  return Math.max(since, at > current ? 0 : at) + LATE_MS // the clock may have been wrong
}

/** What the user knows the account by to which a video goes from another computer. */
export const accountOf = ({ username }: StartedVideo): string => (username ? `@${username}` : '')
