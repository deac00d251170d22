/*
 * Shows the list of projects and the page of one in prepared situations, on top of the gallery's
 * fake host. Before a scene is drawn, `prepare` sets the host's projects and its answers about
 * drafts. The answers about folders and counts are replaced once, when the module loads, and
 * recognize the two special projects by their ids.
 */
import type { ProjectMeta } from '../../../../common/projects'
import { areaRoutes } from '../../../app/routes'
import { answers, hostState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { SampleApp } from '../../../gallery/SampleApp'
import { LONG_NAME, projects } from '../../../gallery/sampleData'
import { forgetUnsaved } from '../../../project/backgroundSaves'
import { saveProjectDraft } from '../../../project/projectDraft'

const many = (count: number, name: string): ProjectMeta[] =>
  Array.from({ length: count }, (_, index) => {
    // Ages grow by powers of seven: 1 s, 7 s, 49 s, 343 s and so on, which gives the list many
    // kinds of dates. Index 13 starts again at 1 s.
    const time = Date.now() - 7 ** (index % 13) * 1000
    return { id: `m${index}`, name: `${name} ${index + 1}`, createdAt: time, updatedAt: time }
  })

interface Scene {
  path?: string
  projects?: ProjectMeta[]
  /** What is saved of the videos that are edited. */
  draft?: string
  /**
   * Saving a draft then fails as if another window had changed it.
   */
  isContested?: boolean
}

const SCENES: Record<string, Scene> = {
  'A few projects': {},
  'No project': { projects: [] },
  'Long names': { projects: many(12, LONG_NAME) },
  '300 projects': { projects: many(300, 'Video') },
  'An open project': { path: '/projects/p2' },
  'A missing project': { path: '/projects/gone' },
  'A project that does not open': { path: '/projects/silent' },
  'A project without its folder': { path: '/projects/moved' },
  'A damaged draft': { path: '/projects/p2/scene-workflow', draft: '{"version":1,"vid' },
  'A newer draft': { path: '/projects/p2/scene-workflow', draft: '{"version":2}' },
  'Changed elsewhere': { path: '/projects/p2', isContested: true },
}

const silent: ProjectMeta = { ...(projects[0] as ProjectMeta), id: 'silent', name: 'Ổ cứng rời' }
const moved: ProjectMeta = { ...silent, id: 'moved', name: 'Khăn lụa', dir: '/home/lan/Khăn lụa' }

/**
 * Taken before they are replaced, for the new answers fall back on them and would otherwise call
 * themselves.
 */
const { get_project_dir: findDir, get_projects_stats: countFiles } = answers
answers.get_project_dir = (request) => {
  // Never settles, like a drive that doesn't respond.
  if (request.projectId === 'silent') return new Promise(() => {})
  if (request.projectId !== 'moved') return findDir?.(request) ?? ''
  // The name and the reason are set on the error itself, as the page tells failures apart by such
  // fields.
  const failure = { name: 'InvalidInputError', reason: 'folderMissing' }
  throw Object.assign(new Error('Project folder not found'), failure)
}
answers.get_projects_stats = async () =>
  ((await countFiles?.()) ?? []).map((stats) =>
    stats.id === 'moved' ? { id: 'moved', videos: 0, voices: 0, isMissing: true } : stats,
  )

/**
 * The answers must be in place before the save at the end, which runs into them.
 */
function prepare(scene: Scene) {
  hostState.projects = projectsOf(scene)
  // Only the draft called 'scene' is filled; other names, and scenes without a draft, get null.
  answers['draft:load'] = ({ name }) => (name === 'scene' && scene.draft) || null
  answers['draft:save'] = ({ name }) => {
    if (!scene.isContested) return
    throw Object.assign(new Error(), { name: 'ChangedElsewhereError', reason: name })
  }
  const dir = `/home/lan/Videos/${projects.find(({ id }) => id === 'p2')?.name}`
  // Clears what an earlier scene left unsaved for this folder, so that its conflict doesn't show
  // up in the next one.
  forgetUnsaved(dir)
  // This save meets the throwing answer above and so brings about the conflict without any
  // editing.
  if (scene.isContested) saveProjectDraft(dir, 'scene', null)
}

/**
 * The default applies when a scene leaves `projects` out; an empty list stays empty.
 */
const projectsOf = ({ projects: given = [...projects, silent, moved] }: Scene) => given

/** The list of projects and the page of one, with a host that remembers what is done there. */
export const ProjectsPage = () => (
  <Scenes scenes={SCENES} prepare={prepare}>
    {(scene) => (
      <SampleApp
        path={scene.path ?? '/projects'}
        screens={areaRoutes}
        user={null}
        projects={projectsOf(scene)}
      />
    )}
  </Scenes>
)
