import { access } from 'node:fs/promises'
import { join, sep } from 'node:path'
import { Context, Effect, Layer, Semaphore } from 'effect'
import { z } from 'zod'
import { listOf, number, text } from '../../common/checks'
import type { ProjectRefusal } from '../../common/errors'
import type { ProjectMeta } from '../../common/projects'
import { InvalidInputError } from '../lib/errors'
import { exists, projectFolders } from '../lib/files'
import { asideOf, keptRecord } from '../lib/keptRecord'
import { tryIo } from '../lib/tryIo'
import { inFolder } from '../lib/whileAnswering'

export const refuse = (message: string, reason?: ProjectRefusal) =>
  Effect.fail(new InvalidInputError({ message, reason }))

/** As long as the user works in one project, its time is written no more often. */
const SAME_PROJECT_MS = 60_000

/** A damaged entry is not taken for a project. Other versions may keep more of each. */
const projectList = listOf<ProjectMeta>(
  z.looseObject({
    id: text,
    name: text.catch(''),
    createdAt: number.catch(0),
    updatedAt: number.catch(0),
    dir: text.optional(),
  }),
)

function makeProjectRegistry(appDataDir: string) {
  const registryFile = join(appDataDir, 'storage', 'projects.json')
  const registry = keptRecord(registryFile, projectList, [], { hasPaths: true })

  /** Null for an id that would lead out of the folder of projects, or to all of it. */
  const folderOf = ({ id, dir }: ProjectMeta) =>
    dir ?? (/[/\\]|\.\.|^\.?$/.test(id) ? null : join(appDataDir, 'projects', id))

  /** When the user last worked in each folder. The file has it with the next change of any project. */
  const workTimes = new Map<string | null, number>()
  const withWorkTime = (project: ProjectMeta) => {
    const worked = workTimes.get(folderOf(project)) ?? 0
    return worked > project.updatedAt ? { ...project, updatedAt: worked } : project
  }

  const readRegistry = tryIo(async (): Promise<ProjectMeta[]> => {
    const projects = await registry.read()
    const made = projects.filter(({ isUnmade }) => !isUnmade)
    projectFolders.set(appDataDir, new Set(made.map(folderOf)))
    return projects.map(withWorkTime)
  })
  const writeRegistry = (projects: ProjectMeta[]) => tryIo(() => registry.change(() => projects))

  /**
   * Changes read the registry and write it whole, so they take turns. Nothing is done in a project's
   * folder meanwhile: one that doesn't answer would hold up all projects.
   */
  const inTurn = Semaphore.makeUnsafe(1).withPermit

  let latest = { dir: '', writtenAt: 0 }
  const noteWork = (dir: string) =>
    Effect.suspend(() => {
      const now = Date.now()
      workTimes.set(dir, now)
      if (latest.dir === dir && now - latest.writtenAt < SAME_PROJECT_MS) return Effect.void
      latest = { dir, writtenAt: now }
      return Effect.ignore(inTurn(Effect.flatMap(readRegistry, writeRegistry)))
    })

  /** The folders of projects that are deleted at this moment; a late save would bring them back. */
  const leaving = new Set<string>()

  /** Looks under way are shared, so that saves keep their order. */
  const looks = new Map<string, Promise<void>>()
  /** Fails for a folder that is gone, which would otherwise look like an empty project. */
  const lookFor = (dir: string) => {
    const look = looks.get(dir) ?? access(dir).finally(() => looks.delete(dir))
    looks.set(dir, look)
    return look
  }

  /** Fails for a folder that is no project's. */
  const inProject = Effect.fnUntraced(function* <A>(projectDir: string, work: () => Promise<A>) {
    if (projectDir.split(/[/\\]/).includes('..') || leaving.has(projectDir)) {
      return yield* refuse(`Invalid project directory: ${projectDir}`)
    }
    const projects = yield* inTurn(readRegistry) // in turn, so that saves keep their order
    const isListed = projects.some((project) => folderOf(project) === projectDir)
    const isOwn = projectDir === appDataDir || projectDir.startsWith(appDataDir + sep)
    if (!isListed && !isOwn) {
      return yield* refuse(`Project directory not registered: ${projectDir}`)
    }
    return yield* inFolder(projectDir, async () => {
      if (isListed) await lookFor(projectDir)
      return work()
    })
  })

  return {
    folderOf,
    readRegistry,
    /** For use in turn. */
    writeRegistry,
    inTurn,
    /** Whether the registry was damaged, and nothing of it is left. It is until there is a project again. */
    isLost: tryIo(async () => {
      await registry.read()
      return !(await exists(registryFile)) && exists(asideOf(registryFile))
    }),

    /** Runs work on a project folder that the page named, when it is one. */
    inProject,
    /** The same for what the user has worked on there. */
    saveInProject: <A>(projectDir: string, work: () => Promise<A>) =>
      Effect.tap(inProject(projectDir, work), () => noteWork(projectDir)),
    /** Lets no more work into a folder until the scope ends. */
    closeFolder: (projectDir: string) =>
      Effect.acquireRelease(
        Effect.sync(() => leaving.add(projectDir)),
        () => Effect.sync(() => leaving.delete(projectDir)),
      ),
  }
}

/** Knows which projects there are, and lets every room work in their folders. */
export class ProjectRegistry extends Context.Service<
  ProjectRegistry,
  ReturnType<typeof makeProjectRegistry>
>()('desktop/ProjectRegistry') {
  static layer = (appDataDir: string) =>
    Layer.sync(ProjectRegistry, () => makeProjectRegistry(appDataDir))
}
