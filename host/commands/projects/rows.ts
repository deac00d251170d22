import type { Effect } from 'effect'
import { orFallback } from '../../lib/tryIo'
import { loadDraft, saveDraft } from '../../services/draftFiles'
import { ProjectManager } from '../../services/ProjectManager'
import { StorageManager } from '../../services/StorageManager'
import type { Host, Rows } from '../room'

export function projectRows({ run }: Host) {
  const projects = <A, E>(work: (projects: ProjectManager['Service']) => Effect.Effect<A, E>) =>
    run(ProjectManager.use(work))
  const storage = <A, E>(work: (storage: StorageManager['Service']) => Effect.Effect<A, E>) =>
    run(StorageManager.use(work))

  return {
    // Fails where it can't be read: an empty list would say that all projects are gone.
    list_projects: () => projects((store) => store.listProjects),
    get_projects_stats: () =>
      projects((store) => store.getProjectsStats.pipe(orFallback('get_projects_stats', []))),
    create_project: ({ name, parentPath }) =>
      projects((store) => store.createProject(name, parentPath)),
    rename_project: ({ projectId, newName }) =>
      projects((store) => store.renameProject(projectId, newName)),
    delete_project: ({ projectId, deleteFiles }) =>
      projects((store) => store.deleteProject(projectId, deleteFiles)),
    update_project_timestamp: ({ projectId }) =>
      projects((store) => store.updateProjectTimestamp(projectId)),
    get_project_dir: ({ projectId }) => projects((store) => store.getProjectDir(projectId)),
    migrate_default_project: () =>
      projects((store) =>
        store.migrateDefaultProject.pipe(orFallback('migrate_default_project', null)),
      ),
    get_app_data_dir: () => projects((store) => store.getAppDataDir),
    copy_file_to_project: ({ srcPath, projectDir, subfolder }) =>
      projects((store) => store.copyFileToProject(srcPath, projectDir, subfolder)),
    list_project_files: ({ projectDir, outputDirs }) =>
      projects((store) =>
        store
          .listProjectFiles(projectDir, outputDirs)
          .pipe(orFallback('list_project_files', { inputs: [], outputs: [] })),
      ),
    cleanup_temp_files: ({ projectDir }) => projects((store) => store.cleanupTempFiles(projectDir)),
    cleanup_normalized_files: ({ projectDir }) =>
      projects((store) => store.cleanupNormalizedFiles(projectDir)),

    // Pools, workflows and drafts
    init_storage: () => storage((store) => store.initStorage),
    save_pools: ({ storageDir, pools }) => storage((store) => store.savePools(storageDir, pools)),
    // Fails where they can't be read: the next clip that is added would replace them all.
    load_pools: ({ storageDir }) => storage((store) => store.loadPools(storageDir)),
    save_workflow_state: ({ storageDir, state }) =>
      storage((store) => store.saveWorkflowState(storageDir, state)),
    load_workflow_state: ({ storageDir }) =>
      storage((store) => store.loadWorkflowState(storageDir)),
    clear_workflow_state: ({ storageDir }) =>
      storage((store) => store.clearWorkflowState(storageDir)),
    'draft:load': ({ projectDir, name }) =>
      projects((store) =>
        store
          .inProject(projectDir, () => loadDraft(projectDir, name))
          .pipe(orFallback('draft:load', null)),
      ),
    'draft:save': ({ projectDir, name, text }) =>
      projects((store) =>
        store
          .inProject(projectDir, () => saveDraft(projectDir, name, text))
          .pipe(orFallback('draft:save', undefined)),
      ),
  } satisfies Rows<'projects'>
}
