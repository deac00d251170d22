/*
 * Shows the whole video editor in named scenes, each a stored document plus what the user does
 * first. `prepare` writes the document, the files and the open panels into the shared state of the
 * fake host and the editor, and `WorkflowScenes` is given it along with the work and the host's
 * answers. A scene's `begin` then acts on the running work through the same actions, clock and
 * assistant that the editor has. The sample clips refer to tracks and assets by fixed ids, so
 * these have to agree.
 */
import type { EditorScene, EditorTrack, MediaKind, SavedAsset } from '../../../../common/editor'
import { hostState } from '../../../gallery/fakeHost'
import { LONG_NAME } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { sampleThumbnail } from '../../../gallery/sampleThumbnail'
import { WorkflowScenes } from '../../../gallery/WorkflowScenes'
import { selectAllClips } from '../document/clipList'
import { changeClip, select } from '../document/editorDocument'
import { addShape, addText, DEFAULT_TEXT_SPEC, makeOverlayClip } from '../document/overlays'
import { createTrack, toggleTrackFlag } from '../document/tracks'
import { SHAPE_PRESETS } from '../presets/shapes'
import {
  activePanel,
  type EditorPanel,
  isChoosingTemplate,
  isSearchingTools,
} from '../work/editorView'
import { type EditorWork, editorWork } from '../work/editorWork'
import { editorAnswers, editorHost } from './fakeEditorHost'
import { sampleClip } from './sampleDocument'

interface Scene {
  /**
   * Without it the host has no stored document, as in a new project.
   */
  scene?: EditorScene
  /** These files are gone. */
  gone?: string[]
  /** How much of an export is made when nothing more is heard of it. */
  exportedPercent?: number
  /** That at the left, where it isn't the media. */
  panel?: EditorPanel
  opens?: 'templates' | 'toolSearch'
  /** What the user does first. */
  begin?(work: EditorWork): void
}

/**
 * The path is made from the name, and `prepare` relies on that when it deletes the files in
 * `gone`.
 */
const file = (kind: MediaKind, id: string, name: string, durationSec: number): SavedAsset => ({
  id,
  name,
  kind,
  filePath: `/clips/${name}`,
  durationSec,
  width: 1080,
  height: 1920,
})

const ASSETS = [
  file('video', 'film', 'Mặc thử váy hoa.mp4', 3),
  file('video', 'other', 'Giới thiệu shop.mp4', 3),
  file('video', 'third', `${LONG_NAME}.mp4`, 3),
  file('image', 'photo', 'Ảnh bìa.jpg', 5),
  file('audio', 'song', 'Nhạc nền vui.mp3', 180),
]

/**
 * The ids are fixed here because the clips below name their track by them.
 */
const TRACKS: EditorTrack[] = [
  { ...createTrack('visual', 2), id: 'v2' },
  { ...createTrack('visual', 1), id: 'v1' },
  { ...createTrack('audio', 1), id: 'a1' },
]

/**
 * On `v1` the clips follow each other without a gap: 0 to 3, 3 to 5, 5 to 8, 8 to 11 and 11 to 13
 * seconds. On `v2` the text takes 1 to 5 and the photo 6 to 11, so they don't overlap, and the
 * song lies under all 13 seconds.
 */
const CLIPS = [
  sampleClip('one', 0, 3),
  sampleClip('two', 3, 2, { assetId: 'other', silent: true }),
  sampleClip('three', 5, 3, { assetId: 'third' }),
  sampleClip('back', 8, 3, { reverse: true }),
  sampleClip('still', 11, 2, { freeze: { sourceSec: 1 } }),
  sampleClip('photo', 6, 5, { trackId: 'v2', assetId: 'photo' }),
  makeOverlayClip({
    trackId: 'v2',
    startSec: 1,
    durationSec: 4,
    text: { ...DEFAULT_TEXT_SPEC, content: 'Chỉ 199k\nhôm nay' },
  }),
  sampleClip('song', 0, 13, { trackId: 'a1', assetId: 'song' }),
]

/**
 * What is in `own` replaces a whole list and isn't merged with it, so `clips: []` leaves the
 * tracks and assets as they are.
 */
const sceneOf = (own?: Partial<EditorScene>): EditorScene => ({
  version: 1,
  projectName: 'Váy hoa mùa hè',
  tracks: TRACKS,
  clips: CLIPS,
  assets: ASSETS,
  ...own,
})

const MANY_TRACKS = Array.from({ length: 20 }, (_, lane) => {
  // Numbers fall from top to bottom within each kind: lanes 0 to 14 are visual 15 to 1, and lanes
  // 15 to 19 are audio 5 to 1.
  const [kind, number] =
    lane < 15 ? (['visual', 15 - lane] as const) : (['audio', 20 - lane] as const)
  return { ...createTrack(kind, number), id: `${lane}` }
})

/**
 * The subtitles take these in turn, so number 5 says the second one. They begin every 3 seconds
 * and last 1 to 3, so number 4, from 12 to 15, just touches number 5 and none overlap.
 */
const SAID = ['Chào cả nhà', 'Váy này mặc mát lắm', 'Đủ size', 'Hôm nay chỉ còn 199k thôi nha']

/** Of a talk of ten minutes. */
const SUBTITLES = Array.from({ length: 200 }, (_, index) =>
  makeOverlayClip({
    trackId: 'v2',
    startSec: index * 3,
    durationSec: 1 + (index % 5) / 2,
    text: { ...DEFAULT_TEXT_SPEC, content: SAID[index % SAID.length] ?? '' },
  }),
)

/** Ten on each of twenty lanes. */
const MANY_CLIPS = Array.from({ length: 200 }, (_, index) => {
  const trackId = `${index % 20}`
  // The same split as in `MANY_TRACKS`: the first 15 lanes are visual and get the film, the other
  // five get the song.
  const assetId = index % 20 < 15 ? 'hour' : 'song'
  // Each round of twenty begins 360 seconds after the last, moved by up to 6 so that the lanes
  // don't line up. Clip 37 is on lane 17, starts at 360 + 2 = 362 and lasts 172 seconds. No clip
  // outlasts 174, which keeps it clear of the next on its lane and within the song's 180.
  const startSec = Math.floor(index / 20) * 360 + (index % 7)
  return sampleClip(`${index}`, startSec, 170 + (index % 5), { trackId, assetId })
})

const SCENES: Record<string, Scene> = {
  'To play with': { scene: sceneOf() },
  'New project': {},
  Empty: { scene: sceneOf({ clips: [] }) },
  'A clip': {
    scene: sceneOf(),
    begin({ actions, clock }) {
      actions.edit(select, ['three'])
      // Within the selected clip, which runs from 5 to 8.
      clock.seek(6)
    },
  },
  'All clips': { scene: sceneOf(), begin: ({ actions }) => actions.edit(selectAllClips) },
  'A text': {
    scene: sceneOf(),
    panel: 'text',
    begin({ actions, clock }) {
      actions.edit(addText, 1)
      clock.seek(2)
    },
  },
  'A shape': {
    scene: sceneOf(),
    panel: 'graphics',
    begin({ actions, clock }) {
      for (const shape of SHAPE_PRESETS) actions.edit(addShape, 1, shape)
      clock.seek(2)
    },
  },
  'No clip for effects': { scene: sceneOf(), panel: 'effects' },
  ...Object.fromEntries(
    (['effects', 'transitions', 'recipes'] as const).map((panel) => [
      `With ${panel}`,
      {
        scene: sceneOf(),
        panel,
        begin({ actions }: EditorWork) {
          const fx = { kind: 'vignette', intensity: 0.8 } as const
          const transition = { kind: 'pop', durationSec: 0.5 } as const
          // The clip already has an effect and a transition, so each of these panels has a choice
          // to show.
          actions.edit(changeClip, 'one', (clip) => ({ ...clip, fx, transition }))
          actions.edit(select, ['one'])
        },
      },
    ]),
  ),
  Templates: { scene: sceneOf(), opens: 'templates' },
  'Tool search': {
    scene: sceneOf(),
    opens: 'toolSearch',
    begin: ({ actions }) => actions.edit(select, ['one']),
  },
  'Hidden, locked and muted': {
    scene: sceneOf(),
    begin({ actions }) {
      actions.edit(toggleTrackFlag, 'v2', 'hidden')
      actions.edit(toggleTrackFlag, 'v1', 'locked')
      actions.edit(toggleTrackFlag, 'a1', 'muted')
    },
  },
  'New chat': { scene: sceneOf({ clips: [] }), panel: 'ai' },
  Assistant: {
    scene: sceneOf(),
    panel: 'ai',
    begin({ actions, assistant }) {
      actions.edit(select, ['one'])
      // Not awaited: the scene is shown while the answers come in.
      void talk(assistant, ['làm màu ấm hơn, thêm 99k màu vàng ở cuối', 'làm cho viral'])
    },
  },
  'A file is gone': { scene: sceneOf(), gone: ['Giới thiệu shop.mp4', 'Ảnh bìa.jpg'] },
  Exporting: {
    scene: sceneOf(),
    exportedPercent: 40,
    // The fake host reports 0 to 40 in steps of 5, then waits until the task is cancelled, so the
    // export stays under way.
    begin: ({ actions }) => void actions.exportAs('mp4'),
  },
  Exported: { scene: sceneOf(), begin: ({ actions }) => void actions.exportAs('mp4') },
  Silent: {
    scene: sceneOf({ clips: CLIPS.filter(({ id }) => id === 'photo') }),
    // Only the photo is left, which has no sound to put in an mp3. `exportDocument` refuses with
    // `noAudio` where something is shown but nothing heard.
    begin: ({ actions }) => void actions.exportAs('mp3'),
  },
  Subtitles: {
    scene: sceneOf({
      clips: [sampleClip('talk', 0, 600, { assetId: 'hour' }), ...SUBTITLES],
      assets: [file('video', 'hour', 'Livestream.mp4', 3600)],
    }),
  },
  'Twenty lanes': {
    scene: sceneOf({
      tracks: MANY_TRACKS,
      clips: MANY_CLIPS,
      assets: [file('video', 'hour', 'Livestream.mp4', 3600), ...ASSETS.slice(-1)],
    }),
  },
}

async function talk({ chat, copy, captions }: EditorWork['assistant'], requests: string[]) {
  // One at a time, because the requests share the one `message`, and the next would replace it
  // while the last is being sent.
  for (const request of requests) {
    chat.message.set(request)
    await chat.send()
  }
  copy.prompt.set('Váy hoa mùa hè, vải mát, 199k')
  await copy.write()
  await captions.create()
}

async function prepare({ scene, gone = [], exportedPercent = 100, panel, opens }: Scene) {
  // These are shared by all scenes, so each is set even where the scene doesn't ask for it, or a
  // panel or dialog of the scene before would stay open.
  activePanel.set(panel ?? 'media')
  isChoosingTemplate.set(opens === 'templates')
  isSearchingTools.set(opens === 'toolSearch')
  editorHost.exportedPercent = exportedPercent
  // As text, which is how the host loads and saves it. Edits saved in a scene overwrite it, so it
  // is written afresh for each one.
  editorHost.scene = scene ? JSON.stringify(scene) : null
  const paths = scene?.assets.flatMap(({ filePath }) => filePath ?? []) ?? []
  await makeSampleFiles(paths)
  for (const [index, path] of paths.entries()) {
    // Replaces what `makeSampleFiles` made for a photo, so it has to come after that.
    if (path.endsWith('.jpg')) hostState.files.set(path, { url: sampleThumbnail(index), size: 1 })
  }
  // Last, since the files in `gone` are among the assets and were made above. The document still
  // names them, but the host then gives their length as 0.
  for (const name of gone) hostState.files.delete(`/clips/${name}`)
}

/** The video editor, with a host that exports no real videos. */
export const VideoEditorPage = () => (
  <WorkflowScenes
    scenes={SCENES}
    workflow="video-editor"
    work={editorWork}
    host={editorAnswers}
    prepare={prepare}
  />
)
