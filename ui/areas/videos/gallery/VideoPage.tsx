/*
 * Shows the video workflow and the older generator in prepared situations, from an empty project
 * to failed batches. For the chosen scene, `openScene` first fills the state that the fake host
 * answers from, which is shared by all scenes and therefore reset each time. Then the sample app
 * is mounted, and `usePlay` sends the scene's first events to the batch of the open project. The
 * app must not start earlier, because its screens would read what the scene before left behind.
 */
import { useQuery } from '@tanstack/react-query'
import { type AnyRoute, createRoute, Outlet } from '@tanstack/react-router'
import { useEffect } from 'react'
import type { EventFrom } from 'xstate'
import {
  type MediaPools,
  POOL_KEYS,
  type PoolKey,
  type SectionDurations,
  type StopReason,
} from '../../../../common/videos'
import { areaRoutes } from '../../../app/routes'
import { answers, hostState } from '../../../gallery/fakeHost'
import { olderScreen } from '../../../gallery/olderScreen'
import { Scenes } from '../../../gallery/Sample'
import { SampleApp } from '../../../gallery/SampleApp'
import { LONG_NAME, projects } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { useActiveProject } from '../../../project/activeProject'
import { workIn } from '../../../project/work'
import { VideoGeneratorPage as VideoGenerator } from '../older/VideoGeneratorPage'
import type { batchMachine } from '../work/batchMachine'
import type { BatchStart } from '../work/batchOutputs'
import { newPoolItems } from '../work/pools'
import { videoWork as videos } from '../work/videoWork'
import { copyFile, videoAnswers, videoWork } from './fakeVideoHost'

interface Scene {
  /** File names, which end with the length of the file. */
  clips?: Partial<Record<PoolKey, string[]>>
  /** How many videos each earlier batch has made. */
  made?: number[]
  /**
   * Laid over `videoAnswers`, so a scene names just the calls that it answers differently.
   */
  host?: typeof answers
  /**
   * Speed and silence of the fake host. `pools` and `batches` given here have no effect, as
   * `openScene` sets them last.
   */
  work?: Partial<typeof videoWork>
  events?: EventFrom<typeof batchMachine>[]
  /** As soon as so many videos are made. */
  cancelAfter?: number
}

/**
 * The number keeps the paths apart, and the ending gives the length: `clips(2)` makes "Váy hoa 1
 * 12s.mp4" and "Váy hoa 2 12s.mp4", both read as 12 seconds.
 */
const clips = (count: number, name = 'Váy hoa', secs = 12) =>
  Array.from({ length: count }, (_, index) => `${name} ${index + 1} ${secs}s.mp4`)

/**
 * If all of these clips are usable, the fake estimate is 4 * 9 * 3 = 108 videos.
 */
const VIDEOS = { vOpen: clips(4), vBody: clips(9, 'Mặc thử ngoài trời'), vEnd: clips(3, 'Giá') }
const VOICES = { aOpen: ['Chào 3s.wav'], aBody: ['Chất vải 15s.wav'], aEnd: ['Đặt hàng 3s.wav'] }

/**
 * Unless told otherwise, all possible videos count as new; `limited(30, reason, 4)` stands for 30
 * possible videos of which 4 are new.
 */
const limited = (max_video: number, stop_reason: StopReason, new_video = max_video): Scene => ({
  clips: VIDEOS,
  host: { estimate_max_videos: () => ({ max_audio: 0, max_video, new_video, stop_reason }) },
})
const short = (...sections: (keyof SectionDurations)[]): StopReason => ({
  kind: 'short',
  sections: sections.map((section) => ({ section, have: 24, need: 45, clip_count: 2 })),
})

const GENERATE: Scene['events'] = [{ type: 'GENERATE', count: 10 }]
/**
 * Being async, it answers with a rejected promise instead of throwing at the call.
 */
const refuse = async () => {
  throw new Error('refused')
}
const broken = { success: false, error: 'FfmpegError: moov atom not found' }
const failing = (host: typeof answers): Scene => ({ clips: VIDEOS, events: GENERATE, host })
/** Of the videos, those with these places are not made. */
const failedVideos = (isFailed: (index: number) => boolean) =>
  failing({
    // Answers for the whole batch at once, without progress events and without heeding a cancel,
    // unlike the usual `generate_batch`. With `index % 4 === 1`, ten specs fail at the indexes 1,
    // 5 and 9, and seven videos are made.
    generate_batch: async ({ specs, outputDir }) =>
      specs.map(({ id, output_name, video_segments: [clip = ''] }, index) => {
        // A failed result keeps its id and path too, but no file is put there.
        const made = { task_id: id, output_path: `${outputDir}/${output_name}` }
        if (isFailed(index)) return { ...made, ...broken }
        copyFile(clip, made.output_path)
        return { ...made, success: true, error: null }
      }),
  })

/**
 * Where a scene falls silent depends on its number of clips, as preparing and rendering count
 * separately. In `Preparing`, 16 clips stall after the fifth. In `Rendering`, all 8 clips get
 * through, because the wait comes before a ninth file, and the stall falls on the ninth of ten
 * videos. In `Cancelling`, the three clips are prepared and the third video triggers the cancel,
 * which the silent host then never acknowledges.
 */
const SCENES: Record<string, Scene> = {
  'To play with': { clips: VIDEOS, work: { stepMs: 400 } },
  Empty: {},
  'A section without video': { clips: { vOpen: clips(2), vEnd: clips(1) } },
  'Unusable clips': {
    clips: { ...VIDEOS, vOpen: ['Hỏng 0s.mp4', 'Chớp 0.4s.mp4', 'Ngắn 1.44s.mp4', ...clips(1)] },
  },
  'Too short': limited(4, short('body')),
  'Too short for any': limited(0, short('open', 'body')),
  'Clips used up': limited(8, { kind: 'usage_cap' }),
  'Made before': limited(30, { kind: 'usage_cap' }, 4),
  'No more videos': { clips: { vOpen: clips(1), vBody: clips(2), vEnd: clips(1) } },
  'Voice-overs': { clips: { ...VIDEOS, ...VOICES } },
  'Sound mix': {
    clips: { ...VIDEOS, ...VOICES },
    events: [{ type: 'SET', change: { keepAudio: true } }],
  },
  'A section without voice-over': { clips: { ...VIDEOS, ...VOICES, aBody: [] } },
  'Too short for the voice-over': { ...limited(3, short('body')), clips: { ...VIDEOS, ...VOICES } },
  'Estimate failed': { clips: VIDEOS, host: { estimate_max_videos: refuse } },
  Preparing: { clips: VIDEOS, events: GENERATE, work: { silentAfter: 5 } },
  Rendering: {
    clips: { vOpen: clips(1), vBody: clips(5), vEnd: clips(2) },
    events: GENERATE,
    work: { silentAfter: 8 },
  },
  Cancelling: {
    clips: { vOpen: clips(1), vBody: clips(1), vEnd: clips(1) },
    events: GENERATE,
    cancelAfter: 3,
    work: { silentAfter: 3 },
  },
  Cancelled: { clips: VIDEOS, events: GENERATE, cancelAfter: 3 },
  Complete: { clips: VIDEOS, events: GENERATE },
  'After a restart': { clips: VIDEOS, made: [10] },
  'Earlier batches': { clips: VIDEOS, made: [6, 12, 3] },
  'Some failed': failedVideos((index) => index % 4 === 1),
  'All failed': failedVideos(() => true),
  'Clips not prepared': failing({ normalize_batch: refuse }),
  'Videos not planned': failing({ generate_combo_specs: refuse }),
  'No plan': failing({
    generate_combo_specs: () => ({
      specs: [],
      pair_count: 0,
      voice_combo_count: 0,
      video_combo_count: 0,
      repeated_count: 0,
      stop_reason: null,
      played_secs: {},
    }),
  }),
  'Videos not made': failing({ generate_batch: refuse }),
  '300 clips': {
    clips: { vOpen: clips(100), vBody: clips(100, 'Mặc thử'), vEnd: clips(100, 'Giá') },
    made: [1200, 200],
  },
  'Long names': {
    clips: {
      vOpen: clips(3, LONG_NAME),
      vBody: clips(3, LONG_NAME.replaceAll(' ', '_')),
      vEnd: clips(3),
    },
  },
}

/**
 * A copy from before any scene, used to undo what a scene has replaced. `Object.assign` removes no
 * keys, so an answer that is neither here nor in `videoAnswers` would stay for later scenes.
 */
const usual = { ...answers }

async function openScene(name: string): Promise<Scene> {
  const scene = SCENES[name] as Scene
  const { clips = {}, made = [], host, work } = scene
  const itemsOf = (key: PoolKey) => newPoolItems((clips[key] ?? []).map((clip) => `/clips/${clip}`))
  // Each pool gets a list, empty if the scene doesn't name it.
  const pools = Object.fromEntries(POOL_KEYS.map((key) => [key, itemsOf(key)])) as MediaPools
  const batches: BatchStart[] = []
  let firstNumber = 1
  // Numbers run on from batch to batch: `[6, 12, 3]` gives the first numbers 1, 7 and 19 and
  // leaves `firstNumber` at 22, hence 21 video files below.
  for (const count of made) {
    batches.push({ firstNumber, startedAt: 0 })
    firstNumber += count
  }
  // Has to lie in the directory of the opened project, or the fake `list_project_files` won't find
  // these videos.
  const folder = `/home/lan/Videos/${projects[0]?.name}/videos`
  const videos = Array.from({ length: firstNumber - 1 }, (_, i) => `${folder}/video_${i + 1}.mp4`)
  // Later objects win: the usual answers come first, then those for videos, then the scene's own.
  Object.assign(answers, usual, videoAnswers, host)
  // Resets the speed and silence that another scene may have set.
  const usualWork = { stepMs: 0, silentAfter: Number.POSITIVE_INFINITY }
  Object.assign(videoWork, usualWork, work, { pools, batches })
  // Videos of the scene before would otherwise be listed as made by this one. This has to come
  // before `makeSampleFiles`, which puts this scene's earlier videos into the same folder.
  for (const path of hostState.files.keys()) {
    if (path.startsWith(folder)) hostState.files.delete(path)
  }
  const items = Object.values(pools).flat()
  await makeSampleFiles([...items.map((item) => item.originalPath), ...videos])
  return scene
}

/** Does in the open project what the scene begins with. */
function usePlay({ events = [], cancelAfter }: Scene) {
  const dir = useActiveProject()?.dir
  const batch = dir && workIn(dir, videos)?.batchRef
  // Until the project is open there is no batch and nothing is sent. A scene's own `events` stay
  // the same array between renders, so rendering again doesn't send them again.
  useEffect(() => {
    if (!batch) return
    for (const event of events) batch.send(event)
    const subscription = batch.subscribe(({ context }) => {
      // Several snapshots can have the same count; `cancelRequested` keeps the cancel from being
      // sent twice. Without `cancelAfter` the count never matches.
      if (context.completedCount !== cancelAfter || context.cancelRequested) return
      batch.send({ type: 'CANCEL_BATCH' })
    })
    return () => subscription.unsubscribe()
  }, [batch, events, cancelAfter])
}

type Screens = (frame: AnyRoute) => AnyRoute[]

/**
 * Puts the screens below a route of its own, so that `usePlay` runs inside the app, where there is
 * an active project.
 */
const routesOf = (scene: Scene, screens: Screens) => (frame: AnyRoute) => {
  const component = () => {
    usePlay(scene)
    return <Outlet />
  }
  // With an id and no path, the route adds nothing to the URL, and the screens keep their usual
  // addresses.
  const route = createRoute({ getParentRoute: () => frame, id: 'scene', component })
  return [route.addChildren(screens(route))]
}

/** The video workflow, with a host that makes no real videos. */
export const VideoPage = () => (
  <Scenes scenes={SCENES}>{(_, name) => <VideoScene name={name} screens={areaRoutes} />}</Scenes>
)

/**
 * Registered under the workflow's id, because `VideoScene` opens the same path for both screens.
 */
const generator = olderScreen('video-workflow', VideoGenerator)

/** The same in the older screen. */
export const VideoGeneratorPage = () => (
  <Scenes scenes={SCENES}>{(_, name) => <VideoScene name={name} screens={generator} />}</Scenes>
)

function VideoScene({ name, screens }: { name: string; screens: Screens }) {
  // The query serves to run `openScene` once per visit. An endless `staleTime` matters here:
  // fetching again would reset the shared state under a running scene.
  const { data: scene } = useQuery({
    queryKey: ['video-scene', name],
    queryFn: () => openScene(name),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0, // each visit begins anew
  })
  if (!scene) return null
  return (
    <SampleApp
      path="/projects/p1/video-workflow"
      screens={routesOf(scene, screens)}
      user={null}
      projects={projects}
    />
  )
}
