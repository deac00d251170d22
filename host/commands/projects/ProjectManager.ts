/*
 * Creates, lists, renames, opens and deletes projects, keeping the registry's list of records in
 * step with the folders on disk. Changes to the list read it and write it whole within the
 * registry's turn, while work in the folders happens outside of that turn. A new project is listed
 * as `isUnmade` first, gets its folder next and loses the mark last; opening it later finishes
 * what was cut short. Deletion goes the other way, with the folder first and the record last.
 */
import { randomUUID } from 'node:crypto'
import { mkdir } from 'node:fs/promises'
import { dirname, isAbsolute, join } from 'node:path'
import { Context, Effect, Layer } from 'effect'
import { findNameFault } from '../../../common/fileNames'
import type { ProjectMeta, ProjectStats } from '../../../common/projects'
import { IoError, type SilentFolderError } from '../../lib/errors'
import { exists, isInside, makeFolder, remove, removeIfPossible } from '../../lib/files'
import { inFolder } from '../../lib/whileAnswering'
import { ProjectRegistry, refuse } from '../../services/ProjectRegistry'
import { TaskState } from '../../services/TaskState'
import { migrateLegacyDirs, removeLeftovers, scaffoldProjectDir } from './projectDirs'
import { countProjectMedia } from './projectFiles'
import { copyToFolder, findProjectBelow, isOwnPlace, writeProjectFile } from './projectRecord'

/**
 * Looks at the trimmed name, and hands the fault to `refuse` beside its message. "clip." gets the
 * message about its end, as a single dot follows another character there.
 */
function validateProjectName(name: string) {
  const trimmed = name.trim()
  const fault = findNameFault(trimmed)
  if (fault === null) return Effect.void
  const messages = {
    empty: 'Project name cannot be empty',
    tooLong: `Project name too long: ${trimmed}`,
    invalid: /[^.]\.$/.test(trimmed)
      ? 'Project name cannot end with dot or space'
      : `Invalid characters in project name: ${trimmed}`,
    reserved: `Windows keeps this name for a device: ${trimmed}`,
  }
  return refuse(messages[fault], fault)
}

/** Most programs on Windows open no path of 260 letters, and the names of videos need some of them. */
const isTooDeep = (projectDir: string) => process.platform === 'win32' && projectDir.length > 200

const refuseTaken = (name: string) =>
  refuse(`Project with name "${name}" already exists`, 'duplicate')

/**
 * `isTooDeep` measures the whole path, and on Windows alone; this recognises a file system that
 * refuses the name while the folder is being made.
 */
const isNameTooLong = (error: IoError | SilentFolderError) =>
  error instanceof IoError && (error.cause as NodeJS.ErrnoException).code === 'ENAMETOOLONG'

/** What changes in the record of a new project once it has its folder. */
const MADE = { isUnmade: undefined }

/** Removes what it made when it fails, since the next attempt refuses a folder that exists. */
async function makeProjectDir(projectDir: string, project: ProjectMeta) {
  await makeFolder(dirname(projectDir))
  // Not recursive, so it fails where the folder exists already. It stands before the `try` for
  // that reason: the clean-up below must not remove a folder that was made by someone else.
  await mkdir(projectDir)
  try {
    await scaffoldProjectDir(projectDir)
    await writeProjectFile(projectDir, project)
  } catch (error) {
    await removeIfPossible(projectDir)
    throw error
  }
}

/** The list itself, which works in no folder but for the copies of its records. */
function projectList({
  folderOf,
  readRegistry,
  writeRegistry,
  inTurn,
}: ProjectRegistry['Service']) {
  const find = (projectId: string) =>
    Effect.map(readRegistry, (projects) => projects.find(({ id }) => id === projectId))

  /** For use in turn; answers the changed record. */
  const storeChanged = (projects: ProjectMeta[], changed: ProjectMeta) =>
    writeRegistry(projects.map((project) => (project.id === changed.id ? changed : project))).pipe(
      Effect.as(changed),
    )

  /** Answers the changed record, or nothing when there is no such project. */
  const change = Effect.fnUntraced(function* (projectId: string, fields: Partial<ProjectMeta>) {
    // Read within the turn, so that the fields are laid over the latest record and no other change
    // in turn is lost.
    const projects = yield* readRegistry
    const project = projects.find(({ id }) => id === projectId)
    return project && (yield* storeChanged(projects, { ...project, ...fields }))
  }, inTurn)

  // Used after the turn has ended, so that a slow drive doesn't hold up the list. Without a
  // project or a folder it does nothing.
  const copyToOwnFolder = (project: ProjectMeta | undefined) => {
    const dir = project && folderOf(project)
    return dir ? copyToFolder(project, dir) : Effect.void
  }

  const register = Effect.fnUntraced(function* (project: ProjectMeta) {
    const projects = yield* readRegistry
    if (projects.some(({ name }) => name === project.name)) {
      return yield* refuseTaken(project.name)
    }
    yield* writeRegistry([...projects, project])
  }, inTurn)

  // An unknown id leaves the records as they were, without failing.
  const unregister = Effect.fnUntraced(function* (projectId: string) {
    const projects = yield* readRegistry
    yield* writeRegistry(projects.filter(({ id }) => id !== projectId))
  }, inTurn)

  const renameProject = Effect.fnUntraced(
    function* (projectId: string, newName: string) {
      const projects = yield* readRegistry
      // The project's own id is left out, so that it can be given the name it already has.
      if (projects.some(({ id, name }) => name === newName && id !== projectId)) {
        return yield* refuseTaken(newName)
      }
      const project = projects.find(({ id }) => id === projectId)
      if (!project) return yield* refuse(`Project not found: ${projectId}`)
      // Changes the name in the record alone; the folder is not renamed.
      return yield* storeChanged(projects, { ...project, name: newName, updatedAt: Date.now() })
    },
    inTurn,
    Effect.flatMap(copyToOwnFolder),
  )

  // For an unknown id `change` answers nothing and no copy is made, so this passes quietly where
  // `renameProject` refuses.
  const updateProjectTimestamp = (projectId: string) =>
    Effect.flatMap(change(projectId, { updatedAt: Date.now() }), copyToOwnFolder)

  return { find, change, register, unregister, renameProject, updateProjectTimestamp }
}

const makeProjectManager = Effect.gen(function* () {
  const tasks = yield* TaskState
  const registry = yield* ProjectRegistry
  const { folderOf, readRegistry } = registry
  const list = projectList(registry)
  const { find, change, register, unregister } = list

  const getProjectsStats = Effect.gen(function* () {
    // A folder that can't be read counts as zero videos and voices, so that one bad drive doesn't
    // fail the numbers of the others. It is not marked as missing then.
    const count = (project: ProjectMeta) => {
      const none: ProjectStats = { id: project.id, videos: 0, voices: 0 }
      const dir = folderOf(project)
      if (!dir) return Effect.succeed(none)
      return inFolder(dir, async (): Promise<ProjectStats> => {
        // An unmade project may have no folder yet, which doesn't make it a missing one.
        if (!project.isUnmade && !(await exists(dir))) return { ...none, isMissing: true }
        return { ...none, ...(await countProjectMedia(dir)) }
      }).pipe(Effect.orElseSucceed(() => none))
    }
    return yield* Effect.forEach(yield* readRegistry, count, { concurrency: 'unbounded' })
  })

  const createProject = Effect.fnUntraced(function* (name: string, parentPath: string) {
    // These checks come before `register`, so that a refusal here leaves no record to take back.
    yield* validateProjectName(name)
    if (!isAbsolute(parentPath)) {
      return yield* refuse(`Parent path must be absolute: ${parentPath}`)
    }
    const dir = join(parentPath, name)
    if (isTooDeep(dir)) return yield* refuse(`Path too long: ${dir}`, 'folderTooDeep')
    if (yield* inFolder(parentPath, () => exists(dir))) {
      return yield* refuse(`Folder already exists: ${dir}`, 'folderExists')
    }
    const now = Date.now()
    const project: ProjectMeta = { id: randomUUID(), name, createdAt: now, updatedAt: now, dir }
    // Registered before its folder is made: cut short in between, it is a project that opens, where
    // a folder without a project would only be in the way of the next attempt.
    yield* register({ ...project, isUnmade: true })
    // By now `makeProjectDir` has tried to remove its folder, so the record goes too. A failure to
    // unregister is ignored, which keeps the first error as the one that is told.
    yield* inFolder(parentPath, () => makeProjectDir(dir, project)).pipe(
      Effect.tapCause(() => Effect.ignore(unregister(project.id))),
      Effect.catchIf(isNameTooLong, ({ message }) => refuse(message, 'tooLong')),
    )
    // May fail without harm: the mark then stays in the list, and `getProjectDir` takes it off
    // when the project is opened.
    yield* Effect.ignore(change(project.id, MADE))
    return project
  })

  /** Another project below a folder, whether it is in the list or was removed from there. */
  const projectInside = Effect.fnUntraced(function* (folder: string) {
    // The project whose folder this is doesn't count, only those deeper down. The disk is searched
    // just when the list has none.
    const listed = (yield* readRegistry).find((project) => {
      const dir = folderOf(project)
      return dir && dir !== folder && isInside(folder, dir)
    })
    return listed ?? (yield* inFolder(folder, () => findProjectBelow(folder)))
  })

  const deleteProject = Effect.fnUntraced(function* (projectId: string, deleteFiles: boolean) {
    const project = yield* find(projectId)
    const dir = project && folderOf(project)
    if (dir && deleteFiles) {
      // Both refusals come before anything is closed or stopped, and matter only where files are
      // to be deleted; otherwise the record alone goes.
      if (!(yield* inFolder(dir, () => isOwnPlace(project, dir)))) {
        return yield* refuse(`Not the folder of the project: ${dir}`, 'folderReplaced')
      }
      const other = yield* projectInside(dir)
      if (other) return yield* refuse(`Project "${other.name}" is in ${dir}`, 'folderShared')
    }
    if (dir) {
      // Tasks are stopped before the folder goes, so that they don't write into it meanwhile. If
      // the removal fails, `unregister` isn't reached and the project stays listed for another
      // attempt.
      yield* registry.closeFolder(dir)
      yield* tasks.stopIn(dir)
      if (deleteFiles) yield* inFolder(dir, () => remove(dir))
    }
    yield* unregister(projectId)
  }, Effect.scoped)

  /** Rids a project of what a crash left, before it is first used in this run. */
  const cleanings = new Map<string, Promise<void>>()
  // Nothing is awaited between `get` and `set`, so two openings at once share one cleaning. Where
  // a task is already working in the folder, a resolved promise is stored instead, and its files
  // are left alone for the rest of the run.
  const cleanOnce = (dir: string) => {
    const cleaning = cleanings.get(dir) ?? (tasks.isWorkingIn(dir) ? null : removeLeftovers(dir))
    cleanings.set(dir, cleaning ?? Promise.resolve())
    return cleaning
  }

  const getProjectDir = Effect.fnUntraced(function* (projectId: string) {
    const project = yield* find(projectId)
    if (!project) return yield* refuse(`Project not found: ${projectId}`)
    const dir = folderOf(project)
    if (!dir) return yield* refuse(`Invalid project ID: ${projectId}`)
    // An empty folder in the place of one that was moved would look as if all work were lost.
    if (!project.isUnmade && !(yield* inFolder(dir, () => exists(dir)))) {
      return yield* refuse(`Project folder not found: ${dir}`, 'folderMissing')
    }
    // Leftovers are cleared once per folder, but the other two steps run at each opening. The last
    // one also gives an unmade project its folders.
    yield* inFolder(dir, async () => {
      await cleanOnce(dir)
      await migrateLegacyDirs(dir)
      await scaffoldProjectDir(dir)
    })
    if (project.isUnmade) {
      // The mark leaves the list only after the project file is written. If either step fails, the
      // opening still succeeds and the next one tries again.
      const making = inFolder(dir, () => writeProjectFile(dir, { ...project, ...MADE }))
      yield* Effect.ignore(Effect.andThen(making, change(projectId, MADE)))
    }
    return dir
  })

  return {
    listProjects: readRegistry,
    getProjectsStats,
    createProject,
    renameProject: list.renameProject,
    deleteProject,
    updateProjectTimestamp: list.updateProjectTimestamp,
    getProjectDir,
  }
})

/** Makes, changes and removes projects, and looks after their folders. */
export class ProjectManager extends Context.Service<
  ProjectManager,
  Effect.Success<typeof makeProjectManager>
>()('desktop/ProjectManager') {
  static layer = Layer.effect(ProjectManager, makeProjectManager)
}
