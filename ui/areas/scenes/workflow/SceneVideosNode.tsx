import { useTranslation } from 'react-i18next'
import { DRIVE_MIME_TYPES } from '../../../media/mediaFiles'
import { useOpenProject } from '../../../project/activeProject'
import { saveInBackground } from '../../../project/backgroundSaves'
import { VideosNode } from '../../../project/exportWorkflow/VideosNode'
import { DriveImportLine } from '../../drive/DriveImportLine'
import { useDriveImport } from '../../drive/useDriveImport'
import { MAX_SCENE_VIDEOS } from '../sceneList'
import { addSceneVideos } from '../sceneWork'
import { SceneVideoList } from './SceneVideoList'
import { useSceneWorkflow } from './sceneWorkflow'

const OTHER_WORKFLOWS = ['batch', 'titled'] as const

/** The videos that are cut and edited. */
export function SceneVideosNode() {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const { state, actions } = useSceneWorkflow()
  const isFull = state.videos.length >= MAX_SCENE_VIDEOS
  const driveImport = useDriveImport(DRIVE_MIME_TYPES.video, (paths) =>
    saveInBackground({
      projectDir: dir,
      name: `scene videos ${paths}`,
      text: JSON.stringify(paths),
      store: (latestDir, latest) => addSceneVideos(latestDir, JSON.parse(latest)),
    }),
  )
  return (
    <VideosNode
      paths={state.videos.map(({ path }) => path)}
      most={`/${MAX_SCENE_VIDEOS}`}
      isClosed={isFull}
      sources={OTHER_WORKFLOWS}
      driveImport={driveImport}
      onAdd={actions.handleAddVideos}
      onClear={actions.handleClearVideos}
      list={<SceneVideoList />}
    >
      <DriveImportLine {...driveImport} className="mt-2 px-1 text-sm empty:hidden" />
      {isFull && (
        <p className="mt-2 px-1 text-muted-foreground text-sm">
          {t('sceneDetector.maxVideos', { max: MAX_SCENE_VIDEOS })}
        </p>
      )}
    </VideosNode>
  )
}
