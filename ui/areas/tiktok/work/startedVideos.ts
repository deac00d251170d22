import { createAtom } from '@xstate/store-react'
import type {
  Post,
  StartedVideo,
  StartedVideos,
  UploadJob,
  UploadPlanEntry,
} from '../../../../common/tiktok'
import { isUnderWay, mayBeOnTikTok } from '../../../../common/tiktok/outcome'
import { invokeTiktokStartedList, invokeTiktokStartedSave } from '../../../client/ipcClient'
import { saveInBackground } from '../../../project/backgroundSaves'
import { isFinished } from './jobList'
import { findProfile } from './tiktokProfiles'
import type { TikTokStore } from './tiktokStore'

// Each computer has its own queue. So the project itself says which videos were started on any of them, until they
// come back to their draft. The project may be in a folder that a program keeps alike on all of them. A copy comes late
// there, and of a file that two have written only one is left. So each writes its own, and posts nothing before the
// others had time to learn of it.

export const STARTED = 'tiktok-started'
/** Long after the last computer has learnt that a video is no longer in its draft. */
const KEPT_MS = 90 * 24 * 3600_000
/** So long a copy of the folder may take. */
const LATE_MS = 2 * 60_000
/** The project is looked at more often than this, unless the computer sleeps. */
export const ASLEEP_MS = 90_000

/** Learns what other computers have started since. */
export async function readStarted({ started, project }: TikTokStore): Promise<void> {
  const read = await invokeTiktokStartedList(project.dir)
  started.set(({ here, videos }) => {
    const own = { ...read.videos[read.here], ...videos[here] } // of this one, the page knows the latest
    return read.here in read.videos || here in videos
      ? { ...read, videos: { ...read.videos, [read.here]: own } }
      : read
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
      const stage = stageOf(post)
      const before = own[post.id]
      if (stage === (before?.stage ?? 'back')) return []
      const isSameStart = before && before.stage !== 'back' && stage !== 'back'
      const { id, profileId, startedKey: key } = post
      const username = findProfile(profileId)?.username ?? before?.username
      // The clock of another computer may have been ahead.
      const at = isSameStart ? before.at : Math.max(Date.now(), (earlier[id]?.at ?? 0) + 1)
      return [[id, { at, key, username, stage }] as const]
    })
    if (changes.length > 0 || !videos[here]) {
      save(store, { ...own, ...Object.fromEntries(changes) })
    }
  }
  note(posts.get())
  const following = posts.subscribe(note)
  return () => following.unsubscribe()
}

function save({ started, project }: TikTokStore, own: StartedVideos) {
  const oldest = Date.now() - KEPT_MS
  const kept = Object.fromEntries(Object.entries(own).filter(([, { at }]) => at > oldest))
  started.set((all) => ({ ...all, videos: { ...all.videos, [all.here]: kept } }))
  saveInBackground({
    projectDir: project.dir,
    name: STARTED,
    text: JSON.stringify(kept),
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
export function knownAt({ started, now, hearsSince }: TikTokStore, { id }: Post): number {
  const { here, videos } = started.get()
  if (Object.keys(videos).every((computer) => computer === here)) return 0
  const current = Date.now()
  const since = current - now.get() > ASLEEP_MS ? current : hearsSince.get()
  return Math.max(since, videos[here]?.[id]?.at ?? current) + LATE_MS
}

/** What the user knows the account by to which a video goes from another computer. */
export const accountOf = ({ username }: StartedVideo): string => (username ? `@${username}` : '')
