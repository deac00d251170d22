import { clamp } from '../../../../common/arithmetic'
import type { SceneCut } from '../../../../common/scenes'
import { MIN_PART_GAP } from '../../../../common/scenes/edits'
import type { SceneVideo } from '../work/sceneVideo'

const TYPED = { frame: 0, score: 1 }

/** Cuts that the user has set. */
export const toTypedCuts = (times: number[]): SceneCut[] =>
  times.toSorted((a, b) => a - b).map((time) => ({ ...TYPED, pts_time: time }))

/** Whether the parts are those that were found, without edits of their own: others in their place lose nothing. */
export const isCutAsFound = ({ cuts, edits }: Pick<SceneVideo, 'cuts' | 'edits'>): boolean =>
  cuts !== null &&
  cuts.length > 0 &&
  cuts.every(({ frame, score }) => frame !== TYPED.frame || score !== TYPED.score) &&
  edits.overrides.length === 0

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

/** Moves a cut to another time. The parts on the way there become one. */
export function moveCut(cuts: number[], from: number, to: number, duration: number): number[] {
  const others = cuts.filter((cut) => cut < Math.min(from, to) || cut > Math.max(from, to))
  const earliest = Math.max(0, ...others.filter((cut) => cut < to)) + MIN_PART_GAP
  const latest = Math.min(duration, ...others.filter((cut) => cut > to)) - MIN_PART_GAP
  return earliest > latest ? cuts : [...others, clamp(to, earliest, latest)].sort((a, b) => a - b)
}

/** Keeps only what lies between these times. */
export const trimTo = (start: number, end: number, duration: number) => ({
  trimStart: start > 0 ? start : null,
  trimEnd: end < duration ? end : null,
})
