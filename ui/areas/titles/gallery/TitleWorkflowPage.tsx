/*
 * Shows the title workflow in named scenes, and the same scenes once more in an older screen.
 * prepare turns a scene into a draft, finished videos and sample files on the fake host, while
 * `begin` holds the steps a user would take first. For the older screen, beingEdited wraps each
 * scene so that its work is also marked as creating. Both pages share the scenes, the work and
 * prepare.
 */
import { hostState } from '../../../gallery/fakeHost'
import { LONG_NAME } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { WorkflowScenes } from '../../../gallery/WorkflowScenes'
import { createImageLayer } from '../design/newLayers'
import { DEFAULT_FREEFORM_CONFIG } from '../design/presets'
import { AutoThumbnailPage as AutoThumbnail } from '../older/AutoThumbnailPage'
import { type TitleWork, titleWork } from '../work/titleWork'
import { resetTitleHost, titleAnswers, titledVideo, type titleHost } from './fakeTitleHost'

interface Scene {
  /** Names of the videos, with their titles. */
  videos?: Record<string, string>
  /**
   * Left out, it is null in the draft.
   */
  design?: object
  /** Names of finished videos. */
  made?: string[]
  host?: Partial<typeof titleHost>
  /** What the user does first. */
  begin?(work: TitleWork): void
}

const FILLED = {
  'Mặc thử váy hoa': 'Váy hoa 199k',
  'Livestream tối thứ sáu': 'Chốt đơn liền tay',
  'Giới thiệu shop': 'Ghé shop em nhé',
}
/**
 * The base of the scenes that export. What a scene writes after the spread replaces the value
 * here, as the missing video does with its own `videos`.
 */
const exporting = { videos: FILLED, begin: ({ actions }: TitleWork) => actions.handleRender() }

/**
 * Problems of the host are listed by file name, so their keys need the `.mp4` that prepare adds to
 * each name. Of the 30 videos, ten have a title (indexes 0, 3 up to 27) and eight the long name
 * (1, 5 up to 29); the number at the end keeps the keys apart, as equal ones would merge into one
 * video.
 */
const SCENES: Record<string, Scene> = {
  'To play with': { videos: { ...FILLED, 'Chưa có tiêu đề': '' } },
  Empty: {},
  'No texts': { videos: { 'Mặc thử': '', Livestream: '' } },
  'Writing subtitles': {
    videos: FILLED,
    host: { silentAfter: 1, segments: [{ text: 'chào cả nhà', startSec: 1, endSec: 3 }] },
    begin: ({ actions }) => actions.handleAutoCaption(),
  },
  'No speech model': { videos: FILLED, host: { knowsWords: false } },
  Exporting: { ...exporting, host: { silentAfter: 1 } },
  Finished: exporting,
  Stopped: { ...exporting, host: { problems: { 'Livestream tối thứ sáu.mp4': 'FFMPEG_ENDED' } } },
  'Nothing made': { ...exporting, host: { problems: { 'Mặc thử váy hoa.mp4': 'DISK_FULL' } } },
  'Begins too late': { videos: FILLED, design: { ...DEFAULT_FREEFORM_CONFIG, startSec: 30 } },
  'Ends before a text': {
    videos: FILLED,
    design: {
      ...DEFAULT_FREEFORM_CONFIG,
      holdSec: 20,
      layers: DEFAULT_FREEFORM_CONFIG.layers.map((layer) => ({ ...layer, start: 15 })),
    },
  },
  'Missing picture': {
    videos: FILLED,
    design: {
      ...DEFAULT_FREEFORM_CONFIG,
      layers: [{ ...createImageLayer(`picture:${crypto.randomUUID()}`), name: 'Logo shop' }],
    },
  },
  'Nothing to show': { videos: FILLED, design: { ...DEFAULT_FREEFORM_CONFIG, layers: [] } },
  'Missing video': { ...exporting, videos: { ...FILLED, 'Ổ đĩa rời': 'Tết' } },
  'After a restart': { videos: FILLED, made: ['Mặc thử váy hoa', 'Giới thiệu shop'] },
  '30 videos': {
    videos: Object.fromEntries(
      Array.from({ length: 30 }, (_, index) => [
        `${index % 4 === 1 ? LONG_NAME : 'Clip tải về'} ${index + 1}`,
        index % 3 === 0 ? 'Giảm 50%' : '',
      ]),
    ),
    made: Array.from({ length: 200 }, (_, index) => `Clip ${index + 1}`),
  },
}

async function prepare({ videos = {}, design, made = [], host }: Scene, projectDir: string) {
  // These lie in the project's own folder, unlike the sources in `/clips`, and are told to the
  // host rather than written into the draft.
  const finished = made.map((name) =>
    titledVideo(`${projectDir}/title-card/${name}-title-card.mp4`),
  )
  // A title is stored as JSON under the id `title`; only a video that has one counts as edited.
  const batch = Object.entries(videos).map(([name, title]) => ({
    id: name,
    path: `/clips/${name}.mp4`,
    contentEdited: title !== '',
    content: { texts: title && JSON.stringify({ title }) },
  }))
  const draft = {
    version: 1,
    designs: { 'tiktok-torn': null, freeform: design ?? null },
    videos: batch,
  }
  resetTitleHost({ ...host, videos: finished, drafts: { title: JSON.stringify(draft) } })
  // Sources and results both need a file, else their pictures could not be loaded.
  await makeSampleFiles([...batch, ...finished].map(({ path }) => path))
  // Done for every scene, but only the one with a missing video has this path; elsewhere there is
  // nothing to delete. It has to follow the making of the files, and the name must match that
  // scene's key.
  hostState.files.delete('/clips/Ổ đĩa rời.mp4')
}

/** The title workflow, with a host that makes no real videos. */
export const TitleWorkflowPage = () => (
  <WorkflowScenes
    scenes={SCENES}
    workflow="title-workflow"
    work={titleWork}
    host={titleAnswers}
    prepare={prepare}
  />
)

const beingEdited = ({ begin, ...scene }: Scene): Scene => ({
  ...scene,
  // The scene's own steps come first, if it has some, and only then is the work marked as
  // creating.
  begin(work) {
    begin?.(work)
    work.isCreating.set(true)
  },
})

/** The same in the older screen. */
export const AutoThumbnailPage = () => (
  <WorkflowScenes
    scenes={{
      'List of videos': SCENES['After a restart'] ?? {},
      ...Object.fromEntries(
        Object.entries(SCENES).map(([name, scene]) => [name, beingEdited(scene)]),
      ),
      'Fixed template': beingEdited({
        videos: FILLED,
        // The template is chosen first, since the texts that follow are meant for its fields.
        begin({ actions }) {
          actions.handleTemplate('tiktok-news')
          actions.handleContentChange({ tag: 'TIN NÓNG', headline: 'Cả phố xếp hàng vì mẫu này' })
        },
      }),
    }}
    workflow="title-workflow"
    screen={AutoThumbnail}
    work={titleWork}
    host={{ ...titleAnswers, extract_source_frame: () => '' }}
    prepare={prepare}
  />
)
