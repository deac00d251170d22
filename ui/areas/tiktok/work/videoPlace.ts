import type { Post, UploadJob } from '../../../../common/tiktok'
import { mayBeOnTikTok, type UploadErrorCode } from '../../../../common/tiktok/outcome'
import type { DraftVideo } from './composeDraft'
import { isFinished } from './jobList'
import { isSameFile, postingOf } from './postedVideos'
import { accountOf, startOf } from './startedVideos'
import { findProfile, listProfiles } from './tiktokProfiles'
import type { AddNotice, VideoPlace } from './tiktokState'
import { placeName, type TikTokStore } from './tiktokStore'

interface Video {
  path: string
  /** That of `sourceKeyOf`; null where it isn't known. */
  sourceKey: string | null
}

/** Where a video is, seen from one account. */
export function videoPlace(store: TikTokStore, profileId: string, video: Video): VideoPlace {
  const waiting = waitingPost(store, video)
  if (waiting) return { kind: 'taken', profileId: waiting.profileId }
  const owner = ownerOf(store, video)
  if (owner !== undefined && owner !== profileId) return { kind: 'taken', profileId: owner }
  for (const [id, { videos }] of Object.entries(store.drafts.get())) {
    const isGone = id !== profileId && !findProfile(id) // with its account
    if (isGone || !videos.some(({ path }) => path === video.path)) continue
    return id === profileId ? { kind: 'added' } : { kind: 'otherDraft', profileId: id }
  }
  const poster = owner ?? postAt(store, video.path)?.profileId
  return poster === undefined ? { kind: 'free' } : { kind: 'posted', profileId: poster }
}

/** What was posted from this place, whatever the file was then: TikTok has that, or may have. */
function postAt({ jobs, jobsElsewhere, project }: TikTokStore, path: string) {
  const isIt = (job: UploadJob) => job.videoPath === path && mayBeOnTikTok(job)
  const own = jobs.get().find(isIt)
  return own ? { ...own, projectId: project.id } : jobsElsewhere.get().find(isIt)
}

/** It is on its way to an account, or planned, in any project. */
function waitingPost(store: TikTokStore, video: Video) {
  const { jobs, plan, jobsElsewhere, planElsewhere } = store
  const isIt = ({ videoPath, startedKey }: Post) =>
    videoPath === video.path || isSameFile(startedKey, video.sourceKey)
  const queued = [...jobs.get(), ...jobsElsewhere.get()].filter((job) => !isFinished(job))
  return [...queued, ...plan.get(), ...planElsewhere.get()].find(isIt)
}

/** The account to which it went, from this computer or another; empty where that isn't known here. */
function ownerOf(store: TikTokStore, { sourceKey }: Video): string | undefined {
  const posted = postingOf(sourceKey)
  if (posted) return posted.profileId
  const started = startOf(store, { sourceKey })
  if (!started) return undefined
  return listProfiles().find(({ username }) => username === started.username)?.id ?? ''
}

/** Where a video went that is still in a draft here; null when it may be started. */
export function endElsewhere(
  store: TikTokStore,
  profileId: string,
  { id, path, sourceKey, evenPosted = false }: DraftVideo & Video,
): Pick<UploadJob, 'errorCode' | 'errorReason'> | null {
  const end = (errorCode: UploadErrorCode, errorReason: string | null = null) => ({
    errorCode,
    errorReason,
  })
  const waiting = waitingPost(store, { path, sourceKey })
  if (waiting) return end('WaitsElsewhere', placeName(store, { projectId: null, ...waiting }))
  const posted = endPosted(store, { profileId, sourceKey, evenPosted })
  if (posted) return end(posted.code, posted.reason)
  const earlier = evenPosted ? undefined : postAt(store, path)
  if (earlier) return end('PostedAlready', placeName(store, earlier))
  const started = startOf(store, { id, sourceKey: evenPosted ? null : sourceKey })
  return started ? end('StartedElsewhere', accountOf(started)) : null
}

/** Why a video may not be posted once more: no other account gets it, and this one only if the user wants that. */
export function endPosted(
  store: TikTokStore,
  { profileId, sourceKey, evenPosted }: Pick<UploadJob, 'profileId' | 'sourceKey' | 'evenPosted'>,
): { code: UploadErrorCode; reason: string | null } | null {
  const posted = postingOf(sourceKey)
  if (!posted || (posted.profileId === profileId && evenPosted)) return null
  const where = placeName(store, posted)
  // The account may be gone since.
  return where
    ? { code: 'PostedAlready', reason: where }
    : { code: 'PostedElsewhere', reason: null }
}

interface Refusal {
  kind: 'taken' | 'waiting' | 'posted'
  /** The account that has the video. */
  profileId: string
}

/** Why an account doesn't get a video that is there; null when it may. */
export function refusalOf(
  place: VideoPlace,
  profileId: string,
  { evenPosted = false },
): Refusal | null {
  if (place.kind === 'posted') return evenPosted ? null : place
  if (place.kind !== 'taken') return null
  return place.profileId === profileId ? { kind: 'waiting', profileId } : place
}

/** Null when there is nothing to say. */
export function noticeOf(
  profileId: string,
  refusals: (Refusal | null)[],
  { tooMany = 0, moved = [] }: Partial<Pick<AddNotice, 'tooMany' | 'moved'>> = {},
): AddNotice | null {
  const refused = refusals.filter((refusal) => refusal !== null)
  if (refused.length === 0 && tooMany === 0 && moved.length === 0) return null
  const of = (kind: Refusal['kind']) => refused.filter((refusal) => refusal.kind === kind)
  const posted = of('posted')
  return {
    profileId,
    taken: of('taken').length,
    waiting: of('waiting').length,
    posted: posted.length,
    postedBy: [...new Set(posted.map((refusal) => refusal.profileId))],
    tooMany,
    moved,
  }
}
