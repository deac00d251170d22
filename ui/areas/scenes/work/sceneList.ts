import type { SceneCut } from '../../../../common/scenes'
import { applyAllCrop } from '../../../../common/scenes/crop'
import {
  cutsWithRoom,
  DEFAULT_SCENE_EDITS,
  keptParts,
  keptSpans,
  pickOverrideFields,
  remapPartsAfterCutChange,
  type SceneEdits,
  type SceneSettings,
  toSplitEdits,
  videoEditedTools,
} from '../../../../common/scenes/edits'
import { recipeOf } from '../../../project/exportWorkflow/latestExport'
import type { SceneVideo } from './sceneVideo'

export const MAX_SCENE_VIDEOS = 30

export const isEdited = (video: SceneVideo): boolean => videoEditedTools(video).length > 0

/** Stands for all that the clips of a video depend on. */
export const clipRecipe = ({ cuts, edits }: SceneVideo, { format }: SceneSettings): string =>
  recipeOf(
    cuts?.map(({ pts_time }) => pts_time).sort((a, b) => a - b) ?? [],
    toSplitEdits(edits),
    format,
  )

/** How many files a video becomes; one, while its length is not known. */
export const countClips = (video: SceneVideo): number =>
  video.durationSecs ? keptParts(video, video.durationSecs).length : 1

type NameFor = (path: string, taken: string[]) => string

/** Names anew what was stored under a name that can't be used. */
export const withNames = (videos: SceneVideo[], nameFor: NameFor): SceneVideo[] =>
  videos.reduce((all, video, index) => {
    if (video.baseName) return all
    const taken = all.map(({ baseName }) => baseName)
    return all.with(index, { ...video, baseName: nameFor(video.path, taken) })
  }, videos)

/** Adds what is new, as far as there is room, and says how many are left out. */
export function withNewVideos(videos: SceneVideo[], paths: string[], nameFor: NameFor) {
  const all = [...videos]
  let leftOut = 0
  for (const path of new Set(paths)) {
    if (all.some((video) => video.path === path)) continue
    if (all.length >= MAX_SCENE_VIDEOS) {
      leftOut++
      continue
    }
    const baseName = nameFor(
      path,
      all.map(({ baseName }) => baseName),
    )
    all.push({ path, baseName, cuts: null, edits: DEFAULT_SCENE_EDITS })
  }
  return { all, leftOut }
}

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
 * With what is kept cut where the picture changes, in place of the cuts that were there. Its parts begin
 * without edits of their own; what is left out stays as it is.
 */
export function withFoundCuts(video: SceneVideo, found: SceneCut[]): SceneVideo {
  const spans = keptSpans(video)
  const isKept = (time: number) => spans.some(({ start, end }) => start < time && time < end)
  const others = (video.cuts ?? []).filter(({ pts_time }) => !isKept(pts_time))
  const cuts = [...others, ...cutsWithRoom(found, video)].sort((a, b) => a.pts_time - b.pts_time)
  const overrides = video.edits.overrides.filter(({ mark }) => !isKept(mark))
  return { ...video, cuts, edits: { ...video.edits, overrides } }
}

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
