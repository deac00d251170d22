/*
 * Answers the page's requests about projects, their files and their drafts. Each row turns its
 * arguments into an Effect and runs it, so a failure that the Effect doesn't catch rejects the
 * request. Rows that change something use `runToEnd`, and so finish even if the page goes; the two
 * that read drafts use `runForPage` and stop with it. No state is kept here: the project list is
 * reached through `ProjectManager` and `ProjectRegistry`.
 */
import { Effect } from 'effect'
import { loadDraft, lookAtDraft, saveDraft, setDraftAside } from '../../lib/drafts'
import { makeFolder } from '../../lib/files'
import { orFallback, tryIo, whileInUse } from '../../lib/tryIo'
import { ProjectRegistry } from '../../services/ProjectRegistry'
import type { Host, Rows } from '../room'
import { migrateDefaultProject } from './defaultProject'
import { ProjectManager } from './ProjectManager'
import { cleanUp, copyFileToProject, listProjectFiles } from './projectFiles'
import { findProject, takeUpProject } from './takeUpProject'

export function projectRows({ runForPage, runToEnd, folders }: Host) {
  // Catches no errors itself: a row that wants a fallback has to add it to the work it passes in.
  const projects = <A, E>(work: (projects: ProjectManager['Service']) => Effect.Effect<A, E>) =>
    runToEnd(ProjectManager.use(work))

  // Takes the reader first, so that loading and looking share one set of rules. An
  // `InvalidInputError` becomes null, while other errors still reject.
  const readDraft =
    (read: typeof loadDraft) =>
    ({ projectDir, name }: { projectDir: string; name: string }) =>
      runForPage(
        ProjectRegistry.use(({ inProject }) =>
          inProject(projectDir, () => read(projectDir, name)),
        ).pipe(
          whileInUse,
          Effect.catchTag('InvalidInputError', () => Effect.succeed(null)),
        ),
      )

  return {
    // Fails where it can't be read: an empty list would say that all projects are gone.
    list_projects: () => projects((store) => store.listProjects),
    'projects:list_lost': () => runToEnd(ProjectRegistry.use(({ isLost }) => isLost)),
    // An empty list can also mean that the stats couldn't be read.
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
    // Null has several meanings: no project there, a failed search, or a copy whose original is
    // still in its listed folder.
    find_project: ({ dir }) => runToEnd(findProject(dir).pipe(orFallback('find_project', null))),
    // Has no fallback, so that a refused folder reaches the page as an error. Without `projectId`
    // the folder is judged as in `find_project`, and a copy of a listed project is refused.
    take_up_project: ({ dir, projectId }) =>
      runToEnd(takeUpProject(folders.appDataDir, dir, projectId)),
    migrate_default_project: () =>
      runToEnd(
        migrateDefaultProject(folders.appDataDir).pipe(orFallback('migrate_default_project', null)),
      ),
    get_app_data_dir: () =>
      runToEnd(
        tryIo(async () => {
          // Comes before the path is returned, so whoever gets the path can count on the folder;
          // if making it fails, no path is given.
          await makeFolder(folders.appDataDir)
          return folders.appDataDir
        }),
      ),
    copy_file_to_project: ({ srcPath, projectDir, subfolder }) =>
      runToEnd(copyFileToProject(srcPath, projectDir, subfolder)),
    // The fallback keeps the shape of a real answer, so both lists can be read without a null
    // check.
    list_project_files: ({ projectDir, outputDirs }) =>
      runToEnd(
        ProjectRegistry.use(({ inProject }) =>
          inProject(projectDir, () => listProjectFiles(projectDir, outputDirs)),
        ).pipe(orFallback('list_project_files', { inputs: [], outputs: [] })),
      ),
    cleanup_temp_files: ({ projectDir }) => runToEnd(cleanUp(projectDir, ['.tmp'])),
    // Names the two subfolders rather than `normalized`, so the request doesn't cover anything
    // else in there.
    cleanup_normalized_files: ({ projectDir }) =>
      runToEnd(cleanUp(projectDir, ['normalized/video', 'normalized/audio'])),

    'draft:load': readDraft(loadDraft),
    'draft:look': readDraft(lookAtDraft),
    'draft:save': ({ projectDir, name, text }) =>
      runToEnd(
        ProjectRegistry.use(({ saveInProject }) =>
          saveInProject(projectDir, () => saveDraft(projectDir, name, text)),
        ).pipe(Effect.catchTag('InvalidInputError', () => Effect.void)),
      ),
    'draft:set_aside': ({ projectDir, name }) =>
      runToEnd(
        ProjectRegistry.use(({ inProject }) =>
          inProject(projectDir, () => setDraftAside(projectDir, name)),
        ),
      ),
  } satisfies Rows<'projects'>
}
