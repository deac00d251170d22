import type { EditorScene } from '../../../../common/editor'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { WorkflowScenes } from '../../../gallery/WorkflowScenes'
import { type EditorWork, editorWork } from '../work/editorWork'
import { editorAnswers, editorHost } from './fakeEditorHost'
import { sampleClip, sampleDocument } from './sampleDocument'

interface Scene {
  scene?: EditorScene
  /** What the user does first. */
  begin?(work: EditorWork): void
}

const sceneOf = (clips: EditorScene['clips']): EditorScene => {
  const { tracks, assets } = sampleDocument(clips)
  return { version: 1, projectName: 'Váy hoa mùa hè', tracks, clips, assets }
}

const SCENES: Record<string, Scene> = {
  'To play with': { scene: sceneOf([sampleClip('one', 0, 8), sampleClip('two', 8, 6)]) },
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
