import { useQuery } from '@tanstack/react-query'
import { type AnyRoute, createRoute, Outlet } from '@tanstack/react-router'
import { useEffect } from 'react'
import { DEFAULT_SCENE_EDITS, type SceneEdits } from '../../../../common/sceneEdits'
import { areaRoutes } from '../../../app/routes'
import { hostState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { SampleApp } from '../../../gallery/SampleApp'
import { LONG_NAME, projects } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { useActiveProject } from '../../../project/activeProject'
import { workIn } from '../../../project/work'
import type { SceneActions, SceneVideo } from '../sceneVideo'
import { sceneWork } from '../sceneWork'
import { cutAt, enterSceneHost, leaveSceneHost, savedClip, type sceneHost } from './fakeSceneHost'

interface Scene {
  videos?: Partial<SceneVideo>[]
  /** Names of saved clips, by those of their folders. */
  saved?: Record<string, string[]>
  host?: Partial<typeof sceneHost>
  /** What the user does first. */
  begin?(actions: SceneActions, videos: SceneVideo[]): void
}

const video = (name: string, own: Partial<SceneVideo> = {}, edits?: Partial<SceneEdits>) => ({
  ...{ path: `/clips/${name}.mp4`, baseName: name, cuts: null },
  ...{ durationSecs: 12, width: 1920, height: 1080 },
  edits: { ...DEFAULT_SCENE_EDITS, ...edits },
  ...own,
})

const FILLED = [
  video('Livestream tối thứ sáu', { cuts: cutAt(3, 7) }, { dropped: [5] }),
  video('Mặc thử váy hoa', {}, { speed: 2, volume: 0.5 }),
  video('Giới thiệu shop', { cuts: cutAt(5) }),
]

const SCENES: Record<string, Scene> = {
  'To play with': { videos: FILLED },
  Empty: {},
  'Not edited': { videos: [video('Livestream'), video('Mặc thử')] },
  Detecting: {
    videos: FILLED,
    host: { silentAfter: 0 },
    begin: ({ handleDetectOne }, [first]) => first && handleDetectOne(first.path),
  },
  Exporting: {
    videos: FILLED,
    host: { silentAfter: 1 },
    begin: (actions) => actions.handleExport(),
  },
  Finished: { videos: FILLED, begin: (actions) => actions.handleExport() },
  'Partly failed': {
    videos: FILLED,
    host: {
      problems: {
        'Livestream tối thứ sáu.mp4': { problem: 'DISK_FULL', clips: [1] },
        'Mặc thử váy hoa.mp4': { problem: 'DAMAGED' },
      },
    },
    begin: (actions) => actions.handleExport(),
  },
  'All failed': {
    videos: FILLED.slice(1, 2),
    host: { problems: { 'Mặc thử váy hoa.mp4': { problem: 'FILE_GONE' } } },
    begin: (actions) => actions.handleExport(),
  },
  'Missing video': { videos: [...FILLED, video('Ổ đĩa rời', { path: '/usb/Ổ đĩa rời.mp4' })] },
  'After a restart': {
    videos: FILLED,
    saved: { Livestream: ['a-scene-001.mp4', 'a-scene-002.mp4'] },
  },
  '30 videos': {
    videos: Array.from({ length: 30 }, (_, index) =>
      video(`${index % 4 === 1 ? LONG_NAME : 'Clip tải về'} ${index + 1}`, {
        cuts: index % 3 === 0 ? cutAt(4) : null,
      }),
    ),
    saved: { Clip: Array.from({ length: 200 }, (_, index) => `Clip-scene-${index + 1}.mp4`) },
  },
}

const PROJECT = projects[0] as (typeof projects)[number]
const DIR = `/home/lan/Videos/${PROJECT.name}`

async function openScene(name: string): Promise<Scene> {
  const scene = SCENES[name] as Scene
  const { videos = [], saved = {}, host } = scene
  const clips = Object.entries(saved).flatMap(([folder, names]) =>
    names.map((clip) => savedClip(`${DIR}/edited-videos/${folder}/${clip}`)),
  )
  enterSceneHost({ ...host, clips, draft: { version: 1, videos } })
  const paths = videos.flatMap(({ path }) => path ?? [])
  await makeSampleFiles([...paths, ...clips.map(({ path }) => path)])
  for (const path of paths) if (path.startsWith('/usb/')) hostState.files.delete(path)
  hostState.files.set(DIR, { url: '', size: 0 })
  return scene
}

const routesOf =
  ({ begin }: Scene) =>
  (frame: AnyRoute) => {
    const component = () => {
      const dir = useActiveProject()?.dir
      useEffect(() => {
        const work = dir && workIn(dir, sceneWork)
        if (work) begin?.(work.actions, work.state.get().videos)
      }, [dir])
      return <Outlet />
    }
    const route = createRoute({ getParentRoute: () => frame, id: 'scene', component })
    return [route.addChildren(areaRoutes(route))]
  }

/** The scene workflow, with a host that cuts no real videos. */
export const SceneWorkflowPage = () => (
  <Scenes scenes={SCENES}>{(_, name) => <OpenScene name={name} />}</Scenes>
)

function OpenScene({ name }: { name: string }) {
  useEffect(() => leaveSceneHost, [])
  const { data: scene } = useQuery({
    queryKey: ['scene-workflow', name],
    queryFn: () => openScene(name),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0, // each visit begins anew
  })
  if (!scene) return null
  return (
    <SampleApp
      path={`/projects/${PROJECT.id}/scene-workflow`}
      screens={routesOf(scene)}
      user={null}
      projects={projects}
    />
  )
}
