import { isAbsolute } from 'node:path'
import { Effect } from 'effect'
import type { Move, ProjectMeta, TakenUpProject } from '../../../common/projects'
import { followDrafts } from '../../lib/drafts'
import { inFolder, isThere } from '../../lib/whileAnswering'
import { ProjectRegistry, refuse } from '../../services/ProjectRegistry'
import { followMoves, followMovesOutside, movedAlong } from './movedProjects'
import { copyToFolder, readProjectFile } from './projectRecord'

/** Of the folder of a project. */
interface ProjectMove extends Move {
  id: string
}

const projectIn = (dir: string) => inFolder(dir, () => readProjectFile(dir))

/** The project of a folder, if it could be taken up there: the list has it nowhere else. */
export const findProject = Effect.fnUntraced(function* (dir: string) {
  const { folderOf, readRegistry } = yield* ProjectRegistry
  const project = yield* projectIn(dir)
  const listed = project && (yield* readRegistry).find(({ id }) => id === project.id)
  const place = listed && folderOf(listed)
  const there = place && (yield* Effect.orElseSucceed(projectIn(place), () => null))
  return there && there.id === project?.id ? null : project
})

/** Projects whose folders are gone from their places, and have moved along with this one. */
const movedWith = Effect.fnUntraced(function* (own: ProjectMove) {
  const { folderOf, readRegistry } = yield* ProjectRegistry
  const moves: ProjectMove[] = []
  for (const project of yield* readRegistry) {
    const from = folderOf(project)
    const to = from && project.id !== own.id && movedAlong(from, own)
    if (!to || (yield* isThere(from))) continue
    const found = yield* Effect.orElseSucceed(projectIn(to), () => null)
    if (found?.id === project.id) moves.push({ id: project.id, from, to })
  }
  return moves
})

/** The name, or else the first of "Clips 2", "Clips 3" and so on that no project has. */
function freeName(name: string, projects: ProjectMeta[]) {
  const isTaken = (wanted: string) => projects.some((project) => project.name === wanted)
  let free = name
  for (let number = 2; isTaken(free); number++) free = `${name} ${number}`
  return free
}

/** Gives the projects their new folders, and adds the one that was found if the list lacks it. */
const settle = Effect.fnUntraced(
  function* (found: ProjectMeta, moves: readonly ProjectMove[]) {
    const { readRegistry, writeRegistry } = yield* ProjectRegistry
    const listed = yield* readRegistry
    const isNew = !listed.some(({ id }) => id === found.id)
    const name = isNew ? freeName(found.name, listed) : found.name
    const now = Date.now()
    const added = { ...found, name, updatedAt: now, takenUpAt: now }
    const projects = isNew ? [...listed, added] : listed
    const settled = projects.map((project) => {
      const move = moves.find(({ id }) => id === project.id)
      return move ? { ...project, dir: move.to } : project
    })
    yield* writeRegistry(settled)
    return settled
  },
  (settling) => ProjectRegistry.use(({ inTurn }) => inTurn(settling)),
)

/**
 * Has a project in the folder where it is now, with all that is in there. It may have been moved, or
 * removed from the list. With an id, the folder must be that project's.
 */
export const takeUpProject = Effect.fnUntraced(function* (
  appDataDir: string,
  dir: string,
  projectId?: string,
) {
  const { folderOf, readRegistry } = yield* ProjectRegistry
  const found = yield* projectId ? projectIn(dir) : findProject(dir)
  if (!isAbsolute(dir) || !found || (projectId && found.id !== projectId)) {
    return yield* refuse(`Not the folder of the project: ${dir}`, 'otherFolder')
  }
  const listed = (yield* readRegistry).find(({ id }) => id === found.id)
  const own = { id: found.id, from: folderOf(listed ?? found) ?? dir, to: dir }
  const moves = [own, ...(own.from === dir ? [] : yield* movedWith(own))] as const
  const beside: Move[] = []
  if (own.from !== dir) {
    for (const { from, to } of moves) {
      beside.push(...(yield* followMoves(to, moves)))
      yield* inFolder(to, () => followDrafts(from, to))
    }
  }
  const projects = yield* settle(found, moves)
  const project = projects.find(({ id }) => id === found.id) as ProjectMeta
  for (const { id, to } of moves) {
    const moved = projects.find((settled) => settled.id === id)
    if (moved) yield* copyToFolder(moved, to)
  }
  // Where another project has taken the old place, paths into it are that project's.
  const isFree = ({ from }: Move) => !projects.some((settled) => folderOf(settled) === from)
  // One that is not in the list may be somebody else's, and says itself where it was. A folder that is still
  // there has not moved.
  const hasMoved = listed || !(yield* isThere(own.from))
  const free = hasMoved ? [...moves, ...beside].filter(isFree) : []
  yield* followMovesOutside(appDataDir, free)
  return { project, moves: free } satisfies TakenUpProject
})
