import {
  applyAllCrop,
  DEFAULT_SCENE_EDITS,
  pickOverrideFields,
  remapPartsAfterCutChange,
  type SceneEdits,
  videoEditedTools,
} from '../../../../common/sceneEdits'
import type { SceneCut } from '../../../../common/scenes'
import { changeEach } from '../../../kit/changes'
import type { SceneVideo } from './sceneVideo'

export const MAX_SCENE_VIDEOS = 30

export const isEdited = (video: SceneVideo): boolean => videoEditedTools(video).length > 0

/** Adds what is new, as far as there is room. */
export function withNewVideos(
  videos: SceneVideo[],
  paths: string[],
  nameFor: (path: string, taken: string[]) => string,
): SceneVideo[] {
  const all = [...videos]
  for (const path of new Set(paths)) {
    if (all.length >= MAX_SCENE_VIDEOS) break
    if (all.some((video) => video.path === path)) continue
    const baseName = nameFor(
      path,
      all.map(({ baseName }) => baseName),
    )
    all.push({ path, baseName, cuts: null, edits: DEFAULT_SCENE_EDITS })
  }
  return all
}

export const changeVideo = (
  videos: SceneVideo[],
  path: string,
  change: (video: SceneVideo) => SceneVideo,
): SceneVideo[] => changeEach(videos, (video) => (video.path === path ? change(video) : video))

/** Drop marks and overrides stay with the parts that they were meant for. */
const withPartsKept = (before: SceneVideo, after: SceneVideo): SceneVideo => ({
  ...after,
  edits: {
    ...after.edits,
    ...remapPartsAfterCutChange(before, after, before.durationSecs ?? 0),
  },
})

export const withCuts = (video: SceneVideo, cuts: SceneCut[]): SceneVideo =>
  withPartsKept(video, { ...video, cuts })

/**
 * With the cuts that were found, whose parts begin without edits of their own. `before` is the video
 * when the search began: what was edited since stays.
 */
export const withFoundCuts = (
  { edits, ...video }: SceneVideo,
  cuts: SceneCut[],
  before: SceneEdits,
): SceneVideo => ({
  ...video,
  cuts,
  edits: {
    ...edits,
    dropped: edits.dropped.filter((mark) => !before.dropped.includes(mark)),
    overrides: edits.overrides.filter((override) => !before.overrides.includes(override)),
  },
})

export function withEdits(video: SceneVideo, patch: Partial<SceneEdits>): SceneVideo {
  const edited = { ...video, edits: { ...video.edits, ...patch } }
  const isTrimmed = 'trimStart' in patch || 'trimEnd' in patch
  return isTrimmed && !patch.dropped ? withPartsKept(video, edited) : edited
}

/** Without cuts and edits, as it was when it was added. */
export const asAdded = (video: SceneVideo): SceneVideo => ({
  ...video,
  cuts: null,
  edits: DEFAULT_SCENE_EDITS,
})

/** Gives all others what applies to whole videos; trimming and parts stay each video's own. */
export function withEditsOf(videos: SceneVideo[], path: string): SceneVideo[] {
  const source = videos.find((video) => video.path === path)
  if (!source) return videos
  const look = pickOverrideFields(source.edits)
  return videos.map((video) => {
    if (video === source) return video
    const crop = applyAllCrop(video, source.edits)
    return { ...video, edits: { ...video.edits, ...look, crop } }
  })
}

/** What can be undone, by the paths of the videos. */
export type SceneSnapshot = Map<string, Pick<SceneVideo, 'cuts' | 'edits'>>

export const snapshotOf = (videos: SceneVideo[]): SceneSnapshot =>
  new Map(videos.map(({ path, cuts, edits }) => [path, { cuts, edits }]))

export const withSnapshot = (videos: SceneVideo[], snapshot: SceneSnapshot): SceneVideo[] =>
  videos.map((video) => ({ ...video, ...snapshot.get(video.path) }))

/** The paths of the videos whose cuts or edits are others than in the snapshot. */
export const changedSince = (snapshot: SceneSnapshot, videos: SceneVideo[]): string[] =>
  videos
    .filter(({ path, cuts, edits }) => {
      const before = snapshot.get(path)
      return before?.cuts !== cuts || before.edits !== edits
    })
    .map(({ path }) => path)
