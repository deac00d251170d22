import { join, sep } from 'node:path'
import { Context, Effect, Layer, Semaphore } from 'effect'
import { z } from 'zod'
import { listOf, number, text } from '../../common/checks'
import type { ProjectMeta } from '../../common/projects'
import { readFileGraceful } from '../lib/atomicFile'
import { atomicWriteJson } from '../lib/atomicWriteJson'
import { InvalidInputError } from '../lib/errors'
import { tryIo } from '../lib/tryIo'
import { inFolder } from '../lib/whileAnswering'

const refuse = (message: string) => Effect.fail(new InvalidInputError({ message }))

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

  const readRegistry = tryIo(async (): Promise<ProjectMeta[]> => {
    const projects = JSON.parse((await readFileGraceful(registryFile)) ?? '[]')
    if (!Array.isArray(projects)) throw new SyntaxError('The registry of projects is no list.')
    return projectList.parse(projects)
  })

  /**
   * Changes read the registry and write it whole, so they take turns. Nothing is done in a project's
   * folder meanwhile: one that doesn't answer would hold up all projects.
   */
  const inTurn = Semaphore.makeUnsafe(1).withPermit

  /** The folders of projects that are deleted at this moment; a late save would bring them back. */
  const leaving = new Set<string>()

  const validateProjectDir = Effect.fnUntraced(function* (projectDir: string) {
    if (projectDir.split(/[/\\]/).includes('..') || leaving.has(projectDir)) {
      return yield* refuse(`Invalid project directory: ${projectDir}`)
    }
    if (projectDir === appDataDir || projectDir.startsWith(appDataDir + sep)) return
    const projects = yield* inTurn(readRegistry) // in turn, so that saves keep their order
    if (!projects.some(({ dir }) => dir === projectDir)) {
      return yield* refuse(`Project directory not registered: ${projectDir}`)
    }
  })

  return {
    readRegistry,
    /** For use in turn. */
    writeRegistry: (projects: ProjectMeta[]) =>
      tryIo(() => atomicWriteJson(registryFile, projects)),
    inTurn,

    /** Fails for a folder that is no project's. */
    validateProjectDir,
    /** Runs work on a project folder that the page named, when it is one. */
    inProject: <A>(projectDir: string, work: () => Promise<A>) =>
      Effect.andThen(validateProjectDir(projectDir), inFolder(projectDir, work)),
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
