/*
 * Shows the whole scene workflow in chosen states, once in the current screen and once in the
 * older one. A scene describes the draft, the clips already saved, how the host behaves and what
 * the user does first. Before it is shown, prepare turns this into host state and sample files,
 * while begin drives the work through its own actions. Both pages share the scenes, but the older
 * one wraps them to open its creating state as well.
 */
import { DEFAULT_SCENE_EDITS, type SceneEdits } from '../../../../common/scenes/edits'
import { hostState } from '../../../gallery/fakeHost'
import { LONG_NAME } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { WorkflowScenes } from '../../../gallery/WorkflowScenes'
import { SceneDetectorPage as SceneDetector } from '../older/SceneDetectorPage'
import type { SceneVideo } from '../work/sceneVideo'
import { type SceneWork, sceneWork } from '../work/sceneWork'
import { cutAt, resetSceneHost, savedClip, sceneAnswers, type sceneHost } from './fakeSceneHost'

interface Scene {
  /**
   * Left out, the draft has no videos.
   */
  videos?: Partial<SceneVideo>[]
  /** Names of saved clips, by those of their folders. */
  saved?: Record<string, string[]>
  host?: Partial<typeof sceneHost>
  /** What the user does first. */
  begin?(work: SceneWork): void
}

/**
 * The edits are laid over the defaults, so a scene names only what differs. What is in own comes
 * last and can replace even the path, as the video on the removable drive does.
 */
const video = (name: string, own: Partial<SceneVideo> = {}, edits?: Partial<SceneEdits>) => ({
  path: `/clips/${name}.mp4`,
  baseName: name,
  cuts: null,
  durationSecs: 12,
  width: 1920,
  height: 1080,
  edits: { ...DEFAULT_SCENE_EDITS, ...edits },
  ...own,
})

/**
 * The first video is cut at 3 and 7 and loses the part around 5, so it keeps 0 to 3 and 7 to 12.
 * The second is one part with edits, and the third has two parts.
 */
const FILLED = [
  video('Livestream tối thứ sáu', { cuts: cutAt(3, 7) }, { dropped: [5] }),
  video('Mặc thử váy hoa', {}, { speed: 2, volume: 0.5 }),
  video('Giới thiệu shop', { cuts: cutAt(5) }),
]

/**
 * Problems are keyed by file name with its ending, and must match the paths that video makes.
 * Among the 30 videos every third has a cut, and 8 have the long name; the number at the end keeps
 * the names apart.
 */
const SCENES: Record<string, Scene> = {
  'To play with': { videos: FILLED },
  Empty: {},
  'Not edited': { videos: [video('Livestream'), video('Mặc thử')] },
  Detecting: {
    videos: FILLED,
    host: { silentAfter: 0 },
    // The path is spelled out and has to equal that of the first filled video.
    begin: ({ actions }) => actions.handleDetectOne('/clips/Livestream tối thứ sáu.mp4'),
  },
  Exporting: {
    videos: FILLED,
    host: { silentAfter: 1 },
    begin: ({ actions }) => actions.handleExport(),
  },
  Cancelled: {
    videos: FILLED,
    host: { silentAfter: 1 },
    begin({ actions }) {
      actions.handleExport()
      // Waits half a second, so that the export has begun before it is cancelled.
      setTimeout(actions.handleCancel, 500)
    },
  },
  Finished: { videos: FILLED, begin: ({ actions }) => actions.handleExport() },
  'Partly failed': {
    videos: FILLED,
    host: {
      problems: {
        'Livestream tối thứ sáu.mp4': { problem: 'DISK_FULL', clips: [1] },
        'Mặc thử váy hoa.mp4': { problem: 'DAMAGED' },
      },
    },
    begin: ({ actions }) => actions.handleExport(),
  },
  'All failed': {
    videos: FILLED.slice(1, 2),
    host: { problems: { 'Mặc thử váy hoa.mp4': { problem: 'FILE_GONE' } } },
    begin: ({ actions }) => actions.handleExport(),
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

async function prepare({ videos = [], saved = {}, host }: Scene, projectDir: string) {
  // Folder and clip names become paths below the project's folder for edited videos.
  const clips = Object.entries(saved).flatMap(([folder, names]) =>
    names.map((clip) => savedClip(`${projectDir}/edited-videos/${folder}/${clip}`)),
  )
  // Clips and draft come after the host settings, so a scene cannot replace them through host.
  resetSceneHost({ ...host, clips, draft: { version: 1, videos } })
  // The path is optional in the type; an empty list drops a video without one.
  const paths = videos.flatMap(({ path }) => path ?? [])
  await makeSampleFiles([...paths, ...clips.map(({ path }) => path)])
  // Made with the others and then taken away, so the draft names a video that is not there.
  for (const path of paths) if (path.startsWith('/usb/')) hostState.files.delete(path)
}

/** The scene workflow, with a host that cuts no real videos. */
export const SceneWorkflowPage = () => (
  <WorkflowScenes
    scenes={SCENES}
    workflow="scene-workflow"
    work={sceneWork}
    host={sceneAnswers}
    prepare={prepare}
  />
)

/**
 * Runs the scene's own beginning first and then switches to creating. Scenes without a beginning
 * get one too. The list of clips is passed to the older page unwrapped, so there the switch is not
 * made.
 */
const inSteps = ({ begin, ...scene }: Scene): Scene => ({
  ...scene,
  begin(work) {
    begin?.(work)
    work.isCreating.set(true)
  },
})

/** The same in the older screen. */
export const SceneDetectorPage = () => (
  <WorkflowScenes
    scenes={{
      'List of clips': SCENES['After a restart'] ?? {},
      ...Object.fromEntries(Object.entries(SCENES).map(([name, scene]) => [name, inSteps(scene)])),
    }}
    workflow="scene-workflow"
    screen={SceneDetector}
    work={sceneWork}
    host={sceneAnswers}
    prepare={prepare}
  />
)
