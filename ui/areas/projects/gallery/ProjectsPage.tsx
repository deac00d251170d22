import type { ProjectMeta } from '../../../../common/projects'
import { areaRoutes } from '../../../app/routes'
import { answers, hostState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { SampleApp } from '../../../gallery/SampleApp'
import { LONG_NAME, projects } from '../../../gallery/sampleData'

const many = (count: number, name: string): ProjectMeta[] =>
  Array.from({ length: count }, (_, index) => {
    const time = Date.now() - 7 ** (index % 13) * 1000
    return { id: `m${index}`, name: `${name} ${index + 1}`, createdAt: time, updatedAt: time }
  })

interface Scene {
  path?: string
  projects?: ProjectMeta[]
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
}

const silent: ProjectMeta = { ...(projects[0] as ProjectMeta), id: 'silent', name: 'Ổ cứng rời' }
const moved: ProjectMeta = { ...silent, id: 'moved', name: 'Khăn lụa', dir: '/home/lan/Khăn lụa' }

const { get_project_dir: findDir, get_projects_stats: countFiles } = answers
answers.get_project_dir = (request) => {
  if (request.projectId === 'silent') return new Promise(() => {})
  if (request.projectId !== 'moved') return findDir?.(request) ?? ''
  const failure = { name: 'InvalidInputError', reason: 'folderMissing' }
  throw Object.assign(new Error('Project folder not found'), failure)
}
answers.get_projects_stats = async () =>
  ((await countFiles?.()) ?? []).map((stats) =>
    stats.id === 'moved' ? { id: 'moved', videos: 0, voices: 0, isMissing: true } : stats,
  )

const projectsOf = ({ projects: given = [...projects, silent, moved] }: Scene) => given

/** The list of projects and the page of one, with a host that remembers what is done there. */
export const ProjectsPage = () => (
  <Scenes
    scenes={SCENES}
    prepare={(scene) => {
      hostState.projects = projectsOf(scene)
    }}
  >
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
