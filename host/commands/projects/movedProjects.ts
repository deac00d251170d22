import { readdir } from 'node:fs/promises'
import { basename, dirname, isAbsolute, join, relative } from 'node:path'
import { Effect } from 'effect'
import { type Move, movedPath, withMovedPaths } from '../../../common/projects'
import { enqueue, readFileGraceful, readIfThere, writeFileAtomic } from '../../lib/atomicFile'
import { isInside } from '../../lib/files'
import { copyOf } from '../../lib/keptRecord'
import { tryIo, whileInUse } from '../../lib/tryIo'
import { isThere } from '../../lib/whileAnswering'

/** The highest folder that may have moved as a whole: a drive that has another letter now. */
function wholeMove({ from, to }: Move): Move {
  const isTop = dirname(from) === from || dirname(to) === to
  return isTop || basename(from) !== basename(to)
    ? { from, to }
    : wholeMove({ from: dirname(from), to: dirname(to) })
}

/** Where something would be now, had it moved together with a project; null where it can't have. */
export function movedAlong(path: string, move: Move): string | null {
  const { from, to } = wholeMove(move)
  return isInside(from, path) ? join(to, relative(from, path)) : null
}

/** The first of these is the project's own. */
type Moves = readonly [Move, ...Move[]]

/**
 * Lets a project find its files after folders have moved. The user's clips that lay beside it may
 * have moved along, and are answered.
 */
export const followMoves = Effect.fnUntraced(function* (projectDir: string, moves: Moves) {
  const drafts = yield* tryIo(() => readdir(join(projectDir, '.drafts')).catch(() => []))
  const files = [
    'media-pool.json',
    'workflow.json',
    'editor/scene.json',
    ...drafts.filter((name) => name.endsWith('.json')).map((name) => `.drafts/${name}`),
  ]
  const beside: Move[] = []
  for (const file of files.map((name) => join(projectDir, name))) {
    const stored = yield* tryIo(() => readFileGraceful(file))
    if (stored === null) continue
    beside.push(...(yield* movesBeside(stored, [...moves, ...beside])))
    yield* followIn(file, [...moves, ...beside])
  }
  return beside
})

const followIn = (file: string, moves: readonly Move[]) =>
  tryIo(() =>
    enqueue(file, async () => {
      const stored = await readIfThere(file)
      const followed = stored && withMovedPaths(stored, (path) => movedPath(path, moves))
      if (followed) await writeFileAtomic(file, followed)
    }),
  )

/** The same for what the application keeps of projects in its own folder. */
export const followMovesOutside = Effect.fnUntraced(function* (
  appDataDir: string,
  moves: readonly Move[],
) {
  const names = ['tiktok-upload-jobs.json', 'tiktok-upload-plan.json', 'editor-imports.json']
  for (const file of names.map((name) => join(appDataDir, name))) {
    yield* whileInUse(followIn(file, moves))
    yield* whileInUse(followIn(copyOf(file), moves))
  }
})

const movesBeside = Effect.fnUntraced(function* (stored: string, moves: Moves) {
  const paths = new Set<string>()
  withMovedPaths(stored, (path) => {
    if (isAbsolute(path) && movedPath(path, moves) === path) paths.add(path)
    return path
  })
  const found: Move[] = []
  for (const from of paths) {
    const to = movedAlong(from, moves[0])
    if (to && (yield* isThere(to)) && !(yield* isThere(from))) found.push({ from, to })
  }
  return found
})
