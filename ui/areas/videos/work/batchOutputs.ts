import { z } from 'zod'
import { listOf, number, text } from '../../../../common/checks'
import type { ProjectFile } from '../../../../common/projects'
import { inMadeOrder } from '../../../project/outputs/madeOrder'
import { loadProjectDraft, saveProjectDraft } from '../../../project/projectDraft'

/** What belongs to a batch: the videos from this number on, and from this time those that the user has renamed. */
const batchStart = z.object({ firstNumber: number, startedAt: number })
export type BatchStart = z.infer<typeof batchStart>

const EVER: BatchStart = { firstNumber: 0, startedAt: 0 }

/** Earlier versions listed the videos of the last batch alone, and none once the user had started over. */
const lastOutputs = listOf(z.object({ name: text })).transform((outputs): BatchStart[] => {
  if (outputs.length === 0) return []
  const numbers = outputs.map(({ name }) => videoNumber(name))
  const startedAt = Date.now() // so that what was renamed before counts as older
  const begin = (firstNumber: number) => ({ firstNumber, startedAt })
  // What has come after them is of a batch that was cut off.
  return [EVER, begin(Math.min(...numbers)), begin(Math.max(...numbers) + 1)]
})

const batchStarts = z
  .object({ batches: listOf(batchStart) })
  .transform(({ batches }) => batches)
  .or(lastOutputs)

/** The batches since the user has last started over, the latest at the end. */
export const loadBatches = async (projectDir: string): Promise<BatchStart[]> =>
  (await loadProjectDraft(projectDir, 'batch-outputs', batchStarts)) ?? [EVER]

export function saveBatches(projectDir: string, batches: BatchStart[]): void {
  const draft = { version: 2 as const, batches }
  saveProjectDraft(projectDir, 'batch-outputs', draft)
}

/** Numbers are given anew where the user has deleted the last videos. */
export const withBatch = (batches: BatchStart[], firstNumber: number): BatchStart[] => [
  ...batches.filter((earlier) => earlier.firstNumber < firstNumber),
  { firstNumber, startedAt: Date.now() },
]

/** The number that a video got when it was made; 0 for any other name. */
export const videoNumber = (name: string): number =>
  Number(/^video_(\d+)\.mp4$/.exec(name)?.[1] ?? 0)

export interface MadeVideos {
  /** Of the latest batch of which there are any. */
  latest: ProjectFile[]
  /** Of those before it, the latest first. */
  earlier: ProjectFile[]
  /** There are none of the last batch. */
  lacksLast: boolean
}

/** Sorts the videos of a project by their batches, and those of each in the order in which they were made. */
export function byBatch(files: ProjectFile[], batches: BatchStart[]): MadeVideos {
  const placeByNumber = (own: number) =>
    batches.findLastIndex(({ firstNumber }) => own > 0 && firstNumber <= own)
  /** A copied project may have nothing but new times. */
  const areTimesLost = files.some(({ name, modified_at }) => {
    const place = placeByNumber(videoNumber(name))
    return place >= 0 && modified_at >= (batches[place + 1]?.startedAt ?? Infinity)
  })
  const placeOf = ({ name, modified_at }: ProjectFile) => {
    const own = videoNumber(name)
    if (own > 0) return placeByNumber(own)
    const place = batches.findLastIndex(({ startedAt }) => startedAt <= modified_at)
    return areTimesLost ? Math.min(place, 0) : place
  }
  const placed = inMadeOrder(files)
    .map((file) => ({ file, place: placeOf(file) }))
    .filter(({ place }) => place >= 0)
    .sort((one, other) => other.place - one.place)
  const last = placed[0]?.place
  const filesOf = (isLatest: boolean) =>
    placed.flatMap(({ file, place }) => ((place === last) === isLatest ? file : []))
  return { latest: filesOf(true), earlier: filesOf(false), lacksLast: last !== batches.length - 1 }
}
