import { createAtom } from '@xstate/store-react'
import { z } from 'zod'
import { flag, maybe, number, recordOf, text } from '../../../../common/checks'
import { isFailure } from '../../../../common/errors'
import type { Post, UploadJob, UploadPlanEntry } from '../../../../common/tiktok'
import { mayBeOnTikTok, outcomeOf } from '../../../../common/tiktok/outcome'
import { invokeDraftSave } from '../../../client/ipcClient'
import { saveInBackground } from '../../../project/backgroundSaves'
import { loadStoredDraft, UnreadableDraft } from '../../../project/projectDraft'
import { isFinished } from './jobList'
import { findProfile } from './tiktokProfiles'
import type { StartedVideo, StartedVideos } from './tiktokState'
import type { TikTokStore } from './tiktokStore'

// Each computer has its own queue. So the project itself says which videos were started on any of them, until they
// come back to their draft.

const DRAFT = 'tiktok-started'
/** Long after the last computer has learnt that a video is no longer in its draft. */
const KEPT_MS = 90 * 24 * 3600_000

const startedVideo = z.object({
  at: number,
  key: maybe(text),
  username: maybe(text),
  isBack: maybe(flag),
})

const startedFile = z.object({ videos: recordOf<StartedVideo>(startedVideo) }).catch({ videos: {} })

/** Of both, what was changed last. */
function joined(one: StartedVideos, other: StartedVideos): StartedVideos {
  const all = { ...one }
  for (const [id, video] of Object.entries(other)) {
    if (video.at > (all[id]?.at ?? 0)) all[id] = video
  }
  const oldest = Date.now() - KEPT_MS
  return Object.fromEntries(Object.entries(all).filter(([, { at }]) => at > oldest))
}

/** Learns what other computers have started since. */
export async function readStarted({ started, project }: TikTokStore): Promise<void> {
  const theirs = await readStored(project.dir)
  started.set((ours) => joined(ours, theirs))
}

async function readStored(dir: string): Promise<StartedVideos> {
  try {
    return (await loadStoredDraft(dir, DRAFT, startedFile))?.videos ?? {}
  } catch (error) {
    if (error instanceof UnreadableDraft) return {} // it is damaged, and none of the user's own work
    throw error
  }
}

/** False for what went on from another computer, or may have since it is back in its draft. */
const isOfHere = (job: UploadJob) => outcomeOf(job) !== 'elsewhere' && job.backInDraft !== 'saved'

/** Tells the other computers what becomes of videos in the queue and the plan of this one. */
export function followStarted(store: TikTokStore): () => void {
  const posts = createAtom(() => ({ jobs: store.jobs.get(), plan: store.plan.get() }))
  const note = ({ jobs, plan }: { jobs: UploadJob[]; plan: UploadPlanEntry[] }) => {
    const known = store.started.get()
    const isKnown = ({ id }: Post) => known[id] !== undefined && !known[id].isBack
    const changes = [...jobs.filter(isOfHere), ...plan].flatMap((post) => {
      const isStarted = !('status' in post) || !isFinished(post) || mayBeOnTikTok(post)
      if (isStarted === isKnown(post)) return []
      const { id, profileId, startedKey: key } = post
      const username = findProfile(profileId)?.username ?? undefined
      // The clock of another computer may be ahead.
      const at = Math.max(Date.now(), (known[id]?.at ?? 0) + 1)
      return [[id, { at, key, username, isBack: !isStarted }] as const]
    })
    change(store, changes)
  }
  note(posts.get())
  const following = posts.subscribe(note)
  return () => following.unsubscribe()
}

function change(store: TikTokStore, changes: (readonly [string, StartedVideo])[]) {
  if (changes.length === 0) return
  const { started, project } = store
  started.set((all) => joined(all, Object.fromEntries(changes)))
  const textOf = () => JSON.stringify({ videos: started.get() })
  /** Also what was learnt of others while the disk took nothing. */
  const save = (dir: string) => invokeDraftSave(dir, DRAFT, textOf())
  saveInBackground({
    projectDir: project.dir,
    name: DRAFT,
    text: textOf(),
    store: (dir) =>
      save(dir).catch(async (error) => {
        if (!isFailure(error, 'ChangedElsewhereError')) throw error
        const theirs = await readStored(dir)
        started.set((ours) => joined(ours, theirs))
        await save(dir)
      }),
  })
}

/** Where a video was started, on any computer: the very one, or another with its file. */
export function startOf(
  { started, startOfFile }: TikTokStore,
  { id = '', sourceKey }: { id?: string; sourceKey: string | null },
): StartedVideo | undefined {
  const own = started.get()[id]
  return own && !own.isBack ? own : startOfFile.get()(sourceKey)
}
