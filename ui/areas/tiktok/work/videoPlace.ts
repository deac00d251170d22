import { isFinished } from './jobList'
import { posterOf } from './postedVideos'
import type { AddNotice, VideoPlace } from './tiktokState'
import type { TikTokStore } from './tiktokStore'

/** Where a video is, seen from one account. The key is that of `sourceKeyOf`; null where it isn't known. */
export function videoPlace(
  { drafts, jobs, plan }: Pick<TikTokStore, 'drafts' | 'jobs' | 'plan'>,
  profileId: string,
  video: { path: string; sourceKey: string | null },
): VideoPlace {
  const isIt = ({ videoPath }: { videoPath: string }) => videoPath === video.path
  const waiting = jobs.get().find((job) => isIt(job) && !isFinished(job)) ?? plan.get().find(isIt)
  if (waiting) return { kind: 'taken', profileId: waiting.profileId }
  const owner = posterOf(video.sourceKey)
  if (owner !== undefined && owner !== profileId) return { kind: 'taken', profileId: owner }
  for (const [id, { videos }] of Object.entries(drafts.get())) {
    if (!videos.some(({ path }) => path === video.path)) continue
    return id === profileId ? { kind: 'added' } : { kind: 'otherDraft', profileId: id }
  }
  return owner === undefined ? { kind: 'free' } : { kind: 'posted' }
}

type Refusal = 'taken' | 'waiting' | 'posted'

/** Why an account doesn't get a video that is there; null when it may. */
export function refusalOf(place: VideoPlace, profileId: string): Refusal | null {
  if (place.kind === 'taken') return place.profileId === profileId ? 'waiting' : 'taken'
  return place.kind === 'posted' ? 'posted' : null
}

/** Null when nothing was refused. */
export function noticeOf(
  profileId: string,
  refusals: (Refusal | null)[],
  tooMany = 0,
): AddNotice | null {
  const count = (refusal: Refusal) => refusals.filter((other) => other === refusal).length
  const refused = { taken: count('taken'), waiting: count('waiting'), posted: count('posted') }
  return refusals.some(Boolean) || tooMany > 0 ? { profileId, ...refused, tooMany } : null
}
