import { createHash } from 'node:crypto'
import { readdir, rm, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { Effect, Option } from 'effect'
import { z } from 'zod'
import { fileVersion, isSameVersion } from '../../../common/files'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import type { SceneDetectInput } from '../../../common/scenes'
import { readFileGraceful } from '../../lib/atomicFile'
import { atomicWriteJson } from '../../lib/atomicWriteJson'
import { log } from '../../lib/log'
import { inFolder } from '../../lib/whileAnswering'
import type { CutModel } from './AutoShotSession'

/** A frame as a model has seen it. */
export interface ScoredFrame {
  /** Counted from 0 in the order of decoding. */
  frame: number
  /** In seconds. */
  pts_time: number
  /** How likely it belongs to a cut, from 0 to 1. */
  score: number
  /** How much it differs from the frame before it. */
  change: number
}

/** No choice of the user's is below it. */
const LOWEST_SCORE = 0.2

/** Far more films than a project has; the file of one takes some hundred kilobytes at most. */
const MOST_FILMS = 200

const keptFilm = z.object({
  version: fileVersion,
  /** The part that was looked at, in seconds; null for the end of the film. */
  start: z.number(),
  end: z.number().nullable(),
  /** Of frames below this score, only those beside a likely one are kept. */
  lowest: z.number(),
  frames: z.array(z.tuple([z.number(), z.number(), z.number(), z.number()])),
})

/** Those frames of a film among which its cuts are, whatever the threshold. */
function likelyFrames(frames: ScoredFrame[], lowest: number) {
  const isLikely = (frame?: ScoredFrame) => frame !== undefined && frame.score > lowest
  return frames.filter(
    (frame, index) => isLikely(frame) || isLikely(frames[index - 1]) || isLikely(frames[index + 1]),
  )
}

/**
 * What a model has found in a film, so that more parts or fewer take no second search. It is known by its name, its
 * length and its time, for its folder may have moved.
 */
export const withKeptFrames = Effect.fnUntraced(function* <E, R>(
  folder: string,
  model: CutModel,
  { input_path, threshold, start_secs: start = 0, end_secs }: SceneDetectInput,
  search: Effect.Effect<ScoredFrame[], E, R>,
) {
  const found = yield* Effect.option(inFolder(dirname(input_path), () => stat(input_path)))
  if (Option.isNone(found)) return yield* search // which tells why
  const { size, mtimeMs: mtime } = found.value
  const key = JSON.stringify([model, basename(input_path), size])
  const file = join(folder, `${createHash('sha256').update(key).digest('hex').slice(0, 32)}.json`)

  const text = yield* Effect.promise(() => readFileGraceful(file).catch(() => null))
  const { data: kept } = keptFilm.safeParse(parseJsonOrNull(text ?? ''))
  if (
    kept &&
    isSameVersion(kept.version, { size, mtime }) &&
    kept.lowest <= threshold &&
    kept.start <= start &&
    (kept.end === null || (end_secs !== undefined && end_secs <= kept.end))
  ) {
    return kept.frames.map(
      ([frame, pts_time, score, change]): ScoredFrame => ({ frame, pts_time, score, change }),
    )
  }

  const lowest = Math.min(LOWEST_SCORE, threshold)
  const frames = likelyFrames(yield* search, lowest)
  const film: z.infer<typeof keptFilm> = {
    version: { size, mtime },
    start,
    end: end_secs ?? null,
    lowest,
    frames: frames.map(({ frame, pts_time, score, change }) => [frame, pts_time, score, change]),
  }
  yield* Effect.promise(() =>
    atomicWriteJson(file, film)
      .then(() => removeOldest(folder))
      .catch((error) => log.warn('[scenes] not kept', error)),
  )
  return frames
})

async function removeOldest(folder: string) {
  const names = await readdir(folder)
  if (names.length <= MOST_FILMS) return
  const files = await Promise.all(
    names.map(async (name) => ({ name, time: (await stat(join(folder, name))).mtimeMs })),
  )
  files.sort((one, other) => other.time - one.time)
  for (const { name } of files.slice(MOST_FILMS)) await rm(join(folder, name), { force: true })
}
