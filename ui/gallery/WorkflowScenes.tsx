import { useQuery } from '@tanstack/react-query'
import { type AnyRoute, createRoute, Outlet, type RouteComponent } from '@tanstack/react-router'
import { useEffect } from 'react'
import { areaRoutes } from '../app/routes'
import { useActiveProject } from '../project/activeProject'
import { type ProjectWork, type RunningWork, workIn } from '../project/work'
import { answers, hostState } from './fakeHost'
import { olderScreen } from './olderScreen'
import { Scenes } from './Sample'
import { SampleApp } from './SampleApp'
import { projects } from './sampleData'

const PROJECT = projects[0] as (typeof projects)[number]
const DIR = `/home/lan/Videos/${PROJECT.name}`
const usual = { ...answers }

interface WorkflowScenesProps<Scene, Work extends RunningWork> {
  scenes: Record<string, Scene>
  workflow: string
  work: ProjectWork<Work>
  /** What the host answers in all scenes. */
  host: typeof answers
  /** In place of the canvas, the older screen for the same work. */
  screen?: RouteComponent
  /** Gives the host what the scene needs. */
  prepare(scene: Scene, projectDir: string): Promise<void>
}

/** A workflow in a project, with a host that makes no real videos. */
export function WorkflowScenes<
  Work extends RunningWork,
  Scene extends { begin?(work: Work): void },
>({ scenes, workflow, work, host, screen, prepare }: WorkflowScenesProps<Scene, Work>) {
  async function open(scene: Scene) {
    Object.assign(answers, usual, host)
    await prepare(scene, DIR)
    hostState.files.set(DIR, { url: '', size: 0 })
    return routesOf(work, scene.begin, screen ? olderScreen(workflow, screen) : areaRoutes)
  }
  return (
    <Scenes scenes={scenes}>
      {(scene, name) => (
        <OpenScene id={`${workflow} ${name}`} workflow={workflow} open={() => open(scene)} />
      )}
    </Scenes>
  )
}

type Routes = (frame: AnyRoute) => AnyRoute[]

/** Around the screens, something that does what the user does first. */
const routesOf =
  <Work extends RunningWork>(
    work: ProjectWork<Work>,
    begin: ((work: Work) => void) | undefined,
    screens: Routes,
  ): Routes =>
  (frame) => {
    const component = () => {
      const dir = useActiveProject()?.dir
      useEffect(() => {
        const running = dir && workIn(dir, work)
        if (running) begin?.(running)
      }, [dir])
      return <Outlet />
    }
    const route = createRoute({ getParentRoute: () => frame, id: 'scene', component })
    return [route.addChildren(screens(route))]
  }

interface OpenSceneProps {
  id: string
  workflow: string
  open(): Promise<Routes>
}

function OpenScene({ id, workflow, open }: OpenSceneProps) {
  const { data: screens } = useQuery({
    queryKey: [id],
    queryFn: open,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0, // each visit begins anew
  })
  if (!screens) return null
  return (
    <SampleApp
      path={`/projects/${PROJECT.id}/${workflow}`}
      screens={screens}
      user={null}
      projects={projects}
    />
  )
}
