/*
 * Turns calls on the ProjectManager service into Effects that a caller can run without holding the
 * service. Each export asks for the service through `use` and hands its arguments on unchanged.
 * Reads that feed a list or a view, and the migration, are piped through `orFallback` with a label
 * and a substitute result; the other operations are not, so their failures reach whoever runs
 * them.
 */
import type { EditorScene } from '../../../common/editor'
import type { EditorSceneLoadResult } from '../../../common/projects'
import { orFallback } from '../../lib/failures'
import { ProjectManager } from '../../services/ProjectManager'

/**
 * A value, not a function: an Effect describes work, so running it again asks the service again.
 * An empty list can mean a failure as well as no projects.
 */
export const listProjects = ProjectManager.use((projects) => projects.listProjects).pipe(
  orFallback('list_projects', []),
)

export const getProjectsStats = ProjectManager.use((projects) => projects.getProjectsStats).pipe(
  orFallback('get_projects_stats', []),
)

export const createProject = (name: string, parentPath: string) =>
  ProjectManager.use((projects) => projects.createProject(name, parentPath))

export const copyFileToProject = (srcPath: string, projectDir: string, subfolder: string) =>
  ProjectManager.use((projects) => projects.copyFileToProject(srcPath, projectDir, subfolder))

export const saveEditorScene = (projectDir: string, scene: EditorScene) =>
  ProjectManager.use((projects) => projects.saveEditorScene(projectDir, scene))

/**
 * A failed load comes back as a value with status 'error', so callers have to check `status`
 * before they use a scene.
 */
export const loadEditorScene = (projectDir: string) =>
  ProjectManager.use((projects) => projects.loadEditorScene(projectDir)).pipe(
    orFallback<EditorSceneLoadResult>('load_editor_scene', { status: 'error' }),
  )

export const renameProject = (projectId: string, newName: string) =>
  ProjectManager.use((projects) => projects.renameProject(projectId, newName))

export const deleteProject = (projectId: string, deleteFiles: boolean) =>
  ProjectManager.use((projects) => projects.deleteProject(projectId, deleteFiles))

export const updateProjectTimestamp = (projectId: string) =>
  ProjectManager.use((projects) => projects.updateProjectTimestamp(projectId))

export const getProjectDir = (projectId: string) =>
  ProjectManager.use((projects) => projects.getProjectDir(projectId))

/**
 * Null has two meanings here: there was nothing to migrate, or the attempt failed.
 */
export const migrateDefaultProject = ProjectManager.use(
  (projects) => projects.migrateDefaultProject,
).pipe(orFallback('migrate_default_project', null))

export const getAppDataDir = ProjectManager.use((projects) => projects.getAppDataDir)

export const cleanupTempFiles = (projectDir: string) =>
  ProjectManager.use((projects) => projects.cleanupTempFiles(projectDir))

export const cleanupNormalizedFiles = (projectDir: string) =>
  ProjectManager.use((projects) => projects.cleanupNormalizedFiles(projectDir))

export const listProjectFiles = (projectDir: string, outputDirs: string[]) =>
  ProjectManager.use((projects) => projects.listProjectFiles(projectDir, outputDirs)).pipe(
    orFallback('list_project_files', { inputs: [], outputs: [] }),
  )
