import type { EditorScene, SavedAsset } from '../../../../common/editor'
import { LONG_NAME } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { WorkflowScenes } from '../../../gallery/WorkflowScenes'
import { DEFAULT_TEXT_SPEC, makeOverlayClip } from '../document/overlays'
import { createTrack } from '../document/tracks'
import { type EditorWork, editorWork } from '../work/editorWork'
import { editorAnswers, editorHost } from './fakeEditorHost'
import { sampleClip } from './sampleDocument'

interface Scene {
  scene?: EditorScene
  /** What the user does first. */
  begin?(work: EditorWork): void
}

const film = (id: string, name: string, durationSec: number): SavedAsset => ({
  ...{ id, name: `${name}.mp4`, kind: 'video', filePath: `/clips/${name}.mp4` },
  ...{ durationSec, width: 1080, height: 1920 },
})

const ASSETS: SavedAsset[] = [
  film('film', 'Mặc thử váy hoa', 3),
  film('other', 'Giới thiệu shop', 3),
  film('third', `${LONG_NAME}`, 3),
  {
    ...{ id: 'song', name: 'Nhạc nền vui.mp3', kind: 'audio', filePath: '/clips/song.mp3' },
    ...{ durationSec: 180, width: 0, height: 0 },
  },
]

const TRACKS = [
  { ...createTrack('visual', 2), id: 'v2' },
  { ...createTrack('visual', 1), id: 'v1' },
  { ...createTrack('audio', 1), id: 'a1' },
]

const sceneOf = (own: Partial<EditorScene>): EditorScene => ({
  ...{ version: 1, projectName: 'Váy hoa mùa hè', tracks: TRACKS, clips: [], assets: ASSETS },
  ...own,
})

const CLIPS = [
  sampleClip('one', 0, 3),
  sampleClip('two', 3, 2, { assetId: 'other' }),
  sampleClip('three', 5, 3, { assetId: 'third' }),
  sampleClip('back', 8, 3, { reverse: true }),
  makeOverlayClip({
    ...{ trackId: 'v2', startSec: 1, durationSec: 4 },
    text: { ...DEFAULT_TEXT_SPEC, content: 'Chỉ 199k\nhôm nay' },
  }),
  sampleClip('song', 0, 11, { trackId: 'a1', assetId: 'song' }),
]

const SCENES: Record<string, Scene> = {
  'To play with': { scene: sceneOf({ clips: CLIPS }) },
  'New project': {},
}

async function prepare({ scene }: Scene) {
  editorHost.scene = scene ? JSON.stringify(scene) : null
  await makeSampleFiles((scene?.assets ?? []).flatMap(({ filePath }) => filePath ?? []))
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
