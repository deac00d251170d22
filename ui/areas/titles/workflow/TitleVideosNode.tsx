/*
 * Lists the videos that are to get titles and takes in new ones, from disk, other workflows or
 * Drive. Changes go through the actions of the title workflow, and the list then renders from its
 * state. While a render runs, the node is closed.
 */
import { useTranslation } from 'react-i18next'
import { formatNumber } from '../../../kit/format'
import { DoneMark } from '../../../project/exportWorkflow/VideoCard'
import { VideoList } from '../../../project/exportWorkflow/VideoList'
import { VIDEOS_NOTE, VideosNode } from '../../../project/exportWorkflow/VideosNode'
import { DriveImportLine } from '../../drive/DriveImportLine'
import { useProjectDriveImport } from '../../drive/useProjectDriveImport'
import type { TitleVideo } from '../work/titleVideo'
import { addTitleVideos } from '../work/titleWork'
import { useTitleWorkflow } from './titleWorkflow'

const OTHER_WORKFLOWS = ['batch', 'edited', 'composed', 'downloaded'] as const

/** The videos that get titles. */
export function TitleVideosNode() {
  const { state, actions } = useTitleWorkflow()
  // Called once and shared: the node and the line below it have to show the same import, and a
  // second call would have a state of its own.
  const driveImport = useProjectDriveImport('video', 'title videos', addTitleVideos)
  return (
    <VideosNode
      paths={state.videos.map(({ path }) => path)}
      isClosed={state.rendering}
      sources={OTHER_WORKFLOWS}
      driveImport={driveImport}
      onAdd={actions.handleAddVideos}
      onClear={actions.handleClearVideos}
      list={<TitleVideoList />}
    >
      <DriveImportLine {...driveImport} className={VIDEOS_NOTE} />
    </VideosNode>
  )
}

function TitleVideoList() {
  const { t } = useTranslation()
  const { state, actions, designed, plan, openEditor } = useTitleWorkflow()
  // Sets spare a search through the whole list for each card. They compare by identity, which
  // works because the designed videos are filtered from state.videos and not copied; a copy of a
  // video would not be found.
  const withText = new Set(designed)
  // Asked before the text when a card is marked, so a video that has a text and is exported shows
  // only that it is exported.
  const done = new Set(plan.done)
  const isDesigned = (video: TitleVideo) => withText.has(video)
  return (
    <VideoList
      videos={state.videos}
      edit={t('titleWorkflow.editVideo')}
      isEdited={isDesigned}
      loss={t('titleWorkflow.removeDesc')}
      onEdit={openEditor}
      onRemove={({ id }) => actions.handleRemoveVideo(id)}
    >
      {(video) => (
        <>
          {video.durationSec !== null && <span>{formatNumber(video.durationSec)}s</span>}
          {done.has(video) ? (
            <DoneMark>{t('exportWorkflow.exported')}</DoneMark>
          ) : isDesigned(video) ? (
            <DoneMark>{t('titleWorkflow.contentFilled')}</DoneMark>
          ) : (
            <span>{t('titleWorkflow.contentEmpty')}</span>
          )}
        </>
      )}
    </VideoList>
  )
}
