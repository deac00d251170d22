/*
 * Collects the videos to be cut, from files or from Drive, up to `MAX_SCENE_VIDEOS`. The list
 * itself lives in the store; this card keeps which video is previewed and what the user is being
 * asked about. Removing an edited video and clearing the list first go through the confirmation,
 * whose button calls `remove`; an unedited video goes at once.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { baseName } from '../../../kit/format'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { ADD_TILE_CLASS, AddMediaButton } from '../../../media/AddMediaButton'
import { MediaPreviewDialog } from '../../../media/MediaPreviewDialog'
import { DriveImportButton } from '../../drive/DriveImportButton'
import { useProjectDriveImport } from '../../drive/useProjectDriveImport'
import { isEdited, MAX_SCENE_VIDEOS } from '../work/sceneList'
import type { SceneVideo } from '../work/sceneVideo'
import { addSceneVideos, useSceneDetectorStore } from '../work/sceneWork'
import { SourceVideoRow } from './SourceVideoRow'
import { StepCard } from './StepCard'

/** The videos that are cut. */
export function SourceVideosCard() {
  const { t } = useTranslation()
  const { state, actions } = useSceneDetectorStore()
  const { videos, run } = state
  // Imported videos are handed to `addSceneVideos`, while files picked here go through the store's
  // `handleAddVideos`.
  const driveImport = useProjectDriveImport('video', 'scene videos', addSceneVideos)
  // The path of the video in the preview dialog; null keeps the dialog closed.
  const [previewed, setPreviewed] = useState<string | null>(null)
  /** Before what the user has made of a video goes with it. */
  const [asked, ask] = useState<SceneVideo | 'all' | null>(null)

  function remove() {
    // Closes the dialog at once. `asked` still has the value of this render below, so the tests
    // after it see what was confirmed.
    ask(null)
    if (asked === 'all') actions.handleClearVideos()
    else if (asked) actions.handleRemoveVideo(asked.path)
  }
  // The confirmation is open while `asked` is set. It is opened through `ask` alone, so any change
  // that the dialog itself reports means closing. Its button is also disabled during an export,
  // since one may be running while the question is open. At the limit a note takes the place of
  // both ways to add, so they return as soon as a video is removed.
  return (
    <StepCard
      step={1}
      title={t('sceneDetector.sourceTitle')}
      hint={t('sceneDetector.sourceHint')}
      action={
        <>
          {videos.length > 0 && (
            <Button variant="ghost" size="sm" disabled={run !== null} onClick={() => ask('all')}>
              {t('sceneDetector.clearVideos')}
            </Button>
          )}
          <Badge variant="outline" className="tabular-nums">
            {videos.length}/{MAX_SCENE_VIDEOS}
          </Badge>
        </>
      }
    >
      {videos.length > 0 && (
        <ul className="grid max-h-64 grid-cols-1 gap-1 overflow-y-auto">
          {videos.map((video) => (
            <SourceVideoRow
              key={video.path}
              video={video}
              onPreview={() => setPreviewed(video.path)}
              onRemove={() =>
                isEdited(video) ? ask(video) : actions.handleRemoveVideo(video.path)
              }
            />
          ))}
        </ul>
      )}
      {videos.length < MAX_SCENE_VIDEOS ? (
        <div className="grid grid-cols-2 gap-3">
          <AddMediaButton type="video" onAddFiles={actions.handleAddVideos} />
          <DriveImportButton driveImport={driveImport} variant="ghost" className={ADD_TILE_CLASS} />
        </div>
      ) : (
        <p className="text-muted-foreground text-sm">
          {t('sceneDetector.maxVideos', { max: MAX_SCENE_VIDEOS })}
        </p>
      )}
      <MediaPreviewDialog
        file={previewed === null ? null : { name: baseName(previewed), path: previewed }}
        onClose={() => setPreviewed(null)}
      />
      <Confirmation
        open={asked !== null}
        onOpenChange={() => ask(null)}
        title={t(asked === 'all' ? 'workflow.clearTitleVideo' : 'editWorkflow.removeTitle')}
        description={t('exportWorkflow.clearLoss')}
        cancel={t('editWorkflow.cancel')}
      >
        <Button variant="destructive" disabled={run !== null} onClick={remove}>
          {t(asked === 'all' ? 'workflow.clearConfirm' : 'editWorkflow.removeConfirm')}
        </Button>
      </Confirmation>
    </StepCard>
  )
}
