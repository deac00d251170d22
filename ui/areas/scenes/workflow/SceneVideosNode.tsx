/*
 * Renders the first step, where videos are added from files, from other workflows or from Drive,
 * and closes it when the list is full.
 */
import { useTranslation } from 'react-i18next'
import { VIDEOS_NOTE, VideosNode } from '../../../project/exportWorkflow/VideosNode'
import { DriveImportLine } from '../../drive/DriveImportLine'
import { useProjectDriveImport } from '../../drive/useProjectDriveImport'
import { MAX_SCENE_VIDEOS } from '../work/sceneList'
import { addSceneVideos } from '../work/sceneWork'
import { SceneVideoList } from './SceneVideoList'
import { useSceneWorkflow } from './sceneWorkflow'

const OTHER_WORKFLOWS = ['batch', 'titled', 'composed', 'downloaded'] as const

/** The videos that are cut and edited. */
export function SceneVideosNode() {
  const { t } = useTranslation()
  const { state, actions } = useSceneWorkflow()
  // Compared with `>=`, so the step is closed at the limit itself and also for a list that is
  // already over it.
  const isFull = state.videos.length >= MAX_SCENE_VIDEOS
  // The import gets `addSceneVideos` and not the action from this render, because that one finds
  // the project by its folder and so doesn't depend on this screen being open.
  const driveImport = useProjectDriveImport('video', 'scene videos', addSceneVideos)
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
      <DriveImportLine {...driveImport} className={VIDEOS_NOTE} />
      {isFull && (
        <p className={VIDEOS_NOTE}>{t('sceneDetector.maxVideos', { max: MAX_SCENE_VIDEOS })}</p>
      )}
    </VideosNode>
  )
}
