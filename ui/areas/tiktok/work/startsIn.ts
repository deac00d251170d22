import type { StartedOnComputers, StartedVideo, UploadJob } from '../../../../common/tiktok'
import { type FindByFile, finderOf, isSameFile } from './postedVideos'

/** As long as nothing was read. */
export const NONE_STARTED: StartedOnComputers = {
  here: '',
  videos: {},
  isShared: false,
  isUnread: false,
  earlier: {},
}

/** Finds what was started and has not come back. */
export interface Starts {
  ofId(id: string): StartedVideo | undefined
  ofFile: FindByFile<StartedVideo>
}

export function startsIn({ videos, earlier }: StartedOnComputers): Starts {
  const computers = Object.values(videos)
  const isLatest = ([id, { at }]: [string, StartedVideo]) =>
    computers.every((own) => (own[id]?.at ?? 0) < at)
  const all = [
    ...computers.flatMap((own) => Object.entries(own)),
    ...Object.entries(earlier).filter(isLatest),
  ].filter(([, { stage }]) => stage !== 'back')
  const byId = new Map(all)
  return {
    ofId: (id) => byId.get(id),
    ofFile: finderOf(all.flatMap(([, video]) => (video.key ? [[video.key, video] as const] : []))),
  }
}

const STAGES = ['back', 'waiting', 'underWay', 'posted']

/**
 * What another computer does with a video of the queue. It stays with the one that has got further with it, or else has
 * started it first, and all come to the same. This one may have had another name when it started it.
 */
export function startBefore(
  { here, videos }: StartedOnComputers,
  { id, sourceKey, evenPosted }: Pick<UploadJob, 'id' | 'sourceKey' | 'evenPosted'>,
): StartedVideo | undefined {
  const own = videos[here]?.[id]
  if (!own) return undefined
  const isFirst = ({ stage, at }: StartedVideo) =>
    (STAGES.indexOf(stage) - STAGES.indexOf(own.stage) || own.at - at) > 0
  for (const [computer, theirs] of Object.entries(videos)) {
    if (computer === here) continue
    for (const [other, video] of Object.entries(theirs)) {
      const isIt = other === id || (!evenPosted && isSameFile(video.key, sourceKey))
      if (isIt && video.at !== own.at && isFirst(video)) return video
    }
  }
  return undefined
}
