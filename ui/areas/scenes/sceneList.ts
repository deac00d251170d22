import {
  applyAllCrop,
  DEFAULT_SCENE_EDITS,
  pickOverrideFields,
  remapPartsAfterCutChange,
  type SceneEdits,
} from '../../../common/sceneEdits'
import type { SceneCut } from '../../../common/scenes'
import { baseName } from '../../kit/format'
import type { SceneVideo } from './sceneVideo'

export const MAX_SCENE_VIDEOS = 30

const stemOf = (path: string) => baseName(path).replace(/(?<=.)\.[^.]*$/s, '')

function uniqueBaseName(stem: string, taken: SceneVideo[]) {
  const isFree = (name: string) => taken.every(({ baseName }) => baseName !== name)
  let name = stem
  for (let number = 2; !isFree(name); number++) name = `${stem} (${number})`
  return name
}

/** Adds what is new, as far as there is room. */
export function withNewVideos(videos: SceneVideo[], paths: string[]): SceneVideo[] {
  const all = [...videos]
  for (const path of new Set(paths)) {
    if (all.length >= MAX_SCENE_VIDEOS) break
    if (all.some((video) => video.path === path)) continue
    const baseName = uniqueBaseName(stemOf(path), all)
    all.push({ path, baseName, stage: 'idle', cuts: null, edits: DEFAULT_SCENE_EDITS })
  }
  return all
}

export const changeVideo = (
  videos: SceneVideo[],
  path: string,
  change: (video: SceneVideo) => SceneVideo,
): SceneVideo[] => videos.map((video) => (video.path === path ? change(video) : video))

/** Drop marks and overrides stay with the parts that they were meant for. */
const withPartsKept = (before: SceneVideo, after: SceneVideo): SceneVideo => ({
  ...after,
  edits: {
    ...after.edits,
    ...remapPartsAfterCutChange(before, after, before.durationSecs ?? 0),
  },
})

export const withCuts = (video: SceneVideo, cuts: SceneCut[]): SceneVideo =>
  withPartsKept(video, {
    ...video,
    cuts,
    stage: video.stage === 'idle' ? 'detected' : video.stage,
  })

export function withEdits(video: SceneVideo, patch: Partial<SceneEdits>): SceneVideo {
  const edited = { ...video, edits: { ...video.edits, ...patch } }
  const isTrimmed = 'trimStart' in patch || 'trimEnd' in patch
  return isTrimmed && !patch.dropped ? withPartsKept(video, edited) : edited
}

/** Without cuts and edits, as it was when it was added. */
export const asAdded = (video: SceneVideo): SceneVideo => ({
  ...video,
  stage: 'idle',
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

/** What can be undone, by the paths of the videos. What runs at this moment is no part of it. */
export type SceneSnapshot = Map<string, Pick<SceneVideo, 'cuts' | 'edits'>>

export const snapshotOf = (videos: SceneVideo[]): SceneSnapshot =>
  new Map(videos.map(({ path, cuts, edits }) => [path, { cuts, edits }]))

export const withSnapshot = (videos: SceneVideo[], snapshot: SceneSnapshot): SceneVideo[] =>
  videos.map((video) => ({ ...video, ...snapshot.get(video.path) }))
