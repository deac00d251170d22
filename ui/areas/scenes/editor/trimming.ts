import { MIN_PART_GAP } from '../../../../common/sceneEdits'
import type { SceneCut } from '../../../../common/scenes'

/** Cuts that the user has set. */
export const toTypedCuts = (times: number[]): SceneCut[] =>
  times.toSorted((a, b) => a - b).map((time) => ({ frame: 0, pts_time: time, score: 1 }))

/** Whether a cut there would leave room on both sides. */
export const canCutAt = (time: number, rangeStart: number, cuts: number[], rangeEnd: number) =>
  time > rangeStart &&
  time < rangeEnd &&
  [rangeStart, ...cuts, rangeEnd].every((bound) => Math.abs(bound - time) >= MIN_PART_GAP)

export const AUTO_SPLIT_PRESETS = [
  { key: 'autoFewer', value: 0.7 },
  { key: 'autoNormal', value: 0.5 },
  { key: 'autoMore', value: 0.3 },
] as const
