/*
 * Keeps a list of projects in one JSON file and does the file work inside their folders. A
 * project's record is stored twice, in the registry and as `project.json` in its folder; lookups
 * go by the registry. Operations that change the registry hold a single permit from their first
 * read to their last write, while reads and work within a folder run without it. Folder paths
 * handed in by callers are checked against the application's data folder and the registry before
 * anything is touched. Refusals fail with `InvalidInputError`, and file work goes through `tryIo`.
 */
import { randomUUID } from 'node:crypto'
import { copyFile, mkdir, rm } from 'node:fs/promises'
import { basename, dirname, isAbsolute, join, sep } from 'node:path'
import { Context, Effect, Layer, Semaphore } from 'effect'
import type { EditorScene } from '../../common/editor'
import type { EditorSceneLoadResult, ProjectMeta, ProjectStats } from '../../common/projects'
import { enqueueWrite, readFileGraceful } from '../lib/atomicFile'
import { InvalidInputError } from '../lib/errors'
import { tryIo } from '../lib/failures'
import { exists } from '../lib/files'
import { migrateLegacyDirs, resetDir, scaffoldProjectDir } from './projectDirs'
import { countProjectMedia, listProjectFiles } from './projectFiles'

const refuse = (message: string) => Effect.fail(new InvalidInputError({ message }))

function validateProjectName(name: string) {
  const trimmed = name.trim()
  if (!trimmed) return refuse('Project name cannot be empty')
  // Two dots are refused anywhere, so `a..b` fails just as `a/b` does.
  if (/[<>:/\\|?*"]|\.\./.test(trimmed)) {
    return refuse(`Invalid characters in project name: ${trimmed}`)
  }
  if (trimmed.endsWith('.')) return refuse('Project name cannot end with dot or space')
  return Effect.void
}

async function atomicWriteJson(file: string, value: unknown) {
  await mkdir(dirname(file), { recursive: true })
  await enqueueWrite(file, JSON.stringify(value))
}

const writeProjectFile = (projectDir: string, project: ProjectMeta) =>
  atomicWriteJson(join(projectDir, 'project.json'), project)

/** Removes what it made when it fails, since the next attempt refuses a folder that exists. */
async function makeProjectDir(projectDir: string, project: ProjectMeta) {
  // `mkdir` returns the first folder it created, or undefined if the whole path was there already.
  // A folder that existed before is therefore left alone on failure.
  const made = await mkdir(projectDir, { recursive: true })
  try {
    await scaffoldProjectDir(projectDir)
    await writeProjectFile(projectDir, project)
  } catch (error) {
    // An error while cleaning up is dropped, so that the caller sees the one that caused it.
    if (made) await rm(projectDir, { recursive: true, force: true }).catch(() => {})
    throw error
  }
}

/**
 * Never rejects: a scene that was not saved yet gives `absent`, while a failed read or text that
 * is not JSON gives `error`, so a caller can tell a new project from a damaged one.
 */
async function readSceneFile(projectDir: string): Promise<EditorSceneLoadResult> {
  try {
    const text = await readFileGraceful(join(projectDir, 'editor', 'scene.json'))
    return text === null ? { status: 'absent' } : { status: 'ok', scene: JSON.parse(text) }
  } catch {
    return { status: 'error' }
  }
}

function makeProjectManager(appDataDir: string) {
  const storageDir = join(appDataDir, 'storage')
  const registryFile = join(storageDir, 'projects.json')

  // No file yet means no projects. Text that is not JSON fails instead, and as each change reads
  // before it writes, a damaged registry isn't replaced by an empty one.
  const readRegistry = tryIo(
    async (): Promise<ProjectMeta[]> => JSON.parse((await readFileGraceful(registryFile)) ?? '[]'),
  )
  const writeRegistry = (projects: ProjectMeta[]) =>
    tryIo(() => atomicWriteJson(registryFile, projects))

  /** Changes read the registry and write it whole, so they take turns. */
  const inTurn = Semaphore.makeUnsafe(1).withPermit

  /** Null for an id that would lead out of the folder of projects. */
  const resolveProjectDir = ({ id, dir }: ProjectMeta) =>
    dir ?? (/[/\\]|\.\./.test(id) ? null : join(appDataDir, 'projects', id))

  // Accepts the data folder, anything below it, or exactly the folder of a registered project; a
  // subfolder of a registered project elsewhere is refused.
  const validateProjectDir = Effect.fnUntraced(function* (projectDir: string) {
    // This must come before the prefix test, which only compares text: with `/data` as the data
    // folder, `/data/../etc` would pass it.
    if (projectDir.split(/[/\\]/).includes('..')) {
      return yield* refuse(`Invalid project directory: ${projectDir}`)
    }
    // The separator keeps out neighbours: `/database` starts with `/data` but not with `/data/`.
    if (projectDir === appDataDir || projectDir.startsWith(appDataDir + sep)) return
    const projects = yield* readRegistry
    if (!projects.some(({ dir }) => dir === projectDir)) {
      return yield* refuse(`Project directory not registered: ${projectDir}`)
    }
  })

  /** Stores a changed record in the registry and, where it is still there, in the project folder. */
  const updateProject = Effect.fnUntraced(function* (
    projects: ProjectMeta[],
    changed: ProjectMeta,
  ) {
    // The whole list is written from what the caller read, so the caller must still hold the
    // permit from that read.
    yield* writeRegistry(projects.map((project) => (project.id === changed.id ? changed : project)))
    const dir = resolveProjectDir(changed)
    // Writing would create a missing folder, hence the check: a project whose folder was removed
    // gets only its registry entry changed.
    yield* tryIo(async () => {
      if (dir && (await exists(dir))) await writeProjectFile(dir, changed)
    })
  })

  // A project whose folder can't be resolved counts as zero, so one bad id doesn't spoil the
  // figures for the rest.
  const getProjectsStats = Effect.gen(function* () {
    const projects = yield* readRegistry
    const count = async (project: ProjectMeta): Promise<ProjectStats> => {
      const dir = resolveProjectDir(project)
      return { id: project.id, ...(dir ? await countProjectMedia(dir) : { videos: 0, voices: 0 }) }
    }
    return yield* tryIo(() => Promise.all(projects.map(count)))
  })

  // The permit covers the whole body, so the name is still free when the record is written. It is
  // the only permit: calling another operation that takes turns from in here would wait forever.
  const createProject = Effect.fnUntraced(function* (name: string, parentPath: string) {
    yield* validateProjectName(name)
    if (!isAbsolute(parentPath)) {
      return yield* refuse(`Parent path must be absolute: ${parentPath}`)
    }
    const dir = join(parentPath, name)
    if (yield* tryIo(() => exists(dir))) return yield* refuse(`Folder already exists: ${dir}`)
    const projects = yield* readRegistry
    if (projects.some((project) => project.name === name)) {
      return yield* refuse(`Project with name "${name}" already exists`)
    }
    const now = Date.now()
    const project: ProjectMeta = { id: randomUUID(), name, createdAt: now, updatedAt: now, dir }
    // Registered before its folder is made: cut short in between, it is a project that opens, where
    // a folder without a project would only be in the way of the next attempt.
    yield* writeRegistry([...projects, project])
    // Puts back the list as it was read, which loses nothing because no other change could run
    // meanwhile. If that fails too, the first error is still the one reported.
    yield* tryIo(() => makeProjectDir(dir, project)).pipe(
      Effect.tapError(() => Effect.ignore(writeRegistry(projects))),
    )
    return project
  }, inTurn)

  const copyFileToProject = Effect.fnUntraced(function* (
    srcPath: string,
    projectDir: string,
    subfolder: string,
  ) {
    if (!isAbsolute(srcPath)) return yield* refuse(`Source path must be absolute: ${srcPath}`)
    yield* validateProjectDir(projectDir)
    if (subfolder.includes('..') || isAbsolute(subfolder)) {
      return yield* refuse(`Invalid subfolder: ${subfolder}`)
    }
    // Only the last part of the source path is kept: `/a/clip.mp4` with subfolder `media` lands in
    // `media/clip.mp4`. A file of that name already there is overwritten.
    const target = join(projectDir, subfolder, basename(srcPath))
    yield* tryIo(async () => {
      await mkdir(dirname(target), { recursive: true })
      await copyFile(srcPath, target)
    })
    return target
  })

  // Changes the name in the records only; the folder keeps its path. A project may be given the
  // name it already has, since its own id is left out of the comparison.
  const renameProject = Effect.fnUntraced(function* (projectId: string, newName: string) {
    const projects = yield* readRegistry
    if (projects.some(({ id, name }) => name === newName && id !== projectId)) {
      return yield* refuse(`Project with name "${newName}" already exists`)
    }
    const project = projects.find(({ id }) => id === projectId)
    if (!project) return yield* refuse(`Project not found: ${projectId}`)
    yield* updateProject(projects, { ...project, name: newName, updatedAt: Date.now() })
  }, inTurn)

  // Unlike renaming, an unknown id is passed over without an error.
  const updateProjectTimestamp = Effect.fnUntraced(function* (projectId: string) {
    const projects = yield* readRegistry
    const project = projects.find(({ id }) => id === projectId)
    if (project) yield* updateProject(projects, { ...project, updatedAt: Date.now() })
  }, inTurn)

  const deleteProject = Effect.fnUntraced(function* (projectId: string, deleteFiles: boolean) {
    const projects = yield* readRegistry
    const project = projects.find(({ id }) => id === projectId)
    const dir = project && resolveProjectDir(project)
    // Files go before the record: if removing them fails, the project is still listed and can be
    // deleted again.
    if (deleteFiles && dir) yield* tryIo(() => rm(dir, { recursive: true, force: true }))
    yield* writeRegistry(projects.filter(({ id }) => id !== projectId))
  }, inTurn)

  // More than a lookup: each call also migrates and scaffolds the folder before handing out its
  // path.
  const getProjectDir = Effect.fnUntraced(function* (projectId: string) {
    const project = (yield* readRegistry).find(({ id }) => id === projectId)
    if (!project) return yield* refuse(`Project not found: ${projectId}`)
    const dir = resolveProjectDir(project)
    if (!dir) return yield* refuse(`Invalid project ID: ${projectId}`)
    yield* tryIo(async () => {
      await migrateLegacyDirs(dir)
      await scaffoldProjectDir(dir)
    })
    return dir
  })

  /** Makes a project of the pools and the workflow that were saved before there were projects. */
  const migrateDefaultProject = Effect.gen(function* () {
    // One registered project is enough to skip this, so it can be called again without harm.
    if ((yield* readRegistry).length > 0) return null
    const names = ['media-pool.json', 'workflow.json']
    const found = yield* tryIo(() =>
      Promise.all(names.map((name) => exists(join(storageDir, name)))),
    )
    if (!found.includes(true)) return null

    const now = Date.now()
    // Has no `dir`, so `resolveProjectDir` derives the folder from the id: `projects/default` in
    // the data folder.
    const project: ProjectMeta = { id: 'default', name: 'Default', createdAt: now, updatedAt: now }
    const dir = join(appDataDir, 'projects', project.id)
    yield* tryIo(async () => {
      await scaffoldProjectDir(dir)
      for (const name of names) {
        const text = await readFileGraceful(join(storageDir, name))
        if (text !== null) await enqueueWrite(join(dir, name), text)
      }
      await writeProjectFile(dir, project)
    })
    yield* writeRegistry([project])
    // The old files go last: until the project is registered they are all that can be found.
    for (const name of names) yield* Effect.ignore(tryIo(() => rm(join(storageDir, name))))
    return project
  }).pipe(inTurn)

  /** Runs work on a project folder that the page named, when it is one. */
  const inProject = <A>(projectDir: string, work: () => Promise<A>) =>
    Effect.andThen(validateProjectDir(projectDir), tryIo(work))

  return {
    listProjects: readRegistry,
    getProjectsStats,
    createProject,
    copyFileToProject,
    saveEditorScene: (projectDir: string, scene: EditorScene) =>
      inProject(projectDir, () => atomicWriteJson(join(projectDir, 'editor', 'scene.json'), scene)),
    loadEditorScene: (projectDir: string) => inProject(projectDir, () => readSceneFile(projectDir)),
    renameProject,
    deleteProject,
    updateProjectTimestamp,
    getProjectDir,
    migrateDefaultProject,
    getAppDataDir: tryIo(async () => {
      await mkdir(appDataDir, { recursive: true })
      return appDataDir
    }),
    cleanupTempFiles: (projectDir: string) =>
      inProject(projectDir, () => resetDir(join(projectDir, '.tmp'))),
    cleanupNormalizedFiles: (projectDir: string) =>
      inProject(projectDir, async () => {
        await resetDir(join(projectDir, 'normalized', 'video'))
        await resetDir(join(projectDir, 'normalized', 'audio'))
      }),
    listProjectFiles: (projectDir: string, outputDirs: string[]) =>
      inProject(projectDir, () => listProjectFiles(projectDir, outputDirs)),
  }
}

/** The registry of projects, and what is done in their folders. */
export class ProjectManager extends Context.Service<
  ProjectManager,
  ReturnType<typeof makeProjectManager>
>()('desktop/ProjectManager') {
  /**
   * The permit belongs to the instance made here, so changes take turns only among users of the
   * same instance.
   */
  static layer = (appDataDir: string) =>
    Layer.sync(ProjectManager, () => makeProjectManager(appDataDir))
}
