/*
 * Shows the videos waiting for titles in a row that scrolls sideways, with ways to remove one,
 * clear them all or add more. The strip, its clear button and its add tiles each read the list and
 * the actions from useTitleWorkflow, so no props pass between them. The workflow's `designed` list
 * decides how careful a removal is: those videos are asked about first, and clearing warns of the
 * loss.
 */
import { HardDriveDownload, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { ADD_TILE_CLASS, ADD_TILE_GRID_CLASS, AddMediaButton } from '../../../media/AddMediaButton'
import { useOpenProject } from '../../../project/activeProject'
import { GeneratedVideoPicker } from '../../../project/outputs/GeneratedVideoPicker'
import { DriveImportLine } from '../../drive/DriveImportLine'
import { useProjectDriveImport } from '../../drive/useProjectDriveImport'
import type { TitleVideo } from '../work/titleVideo'
import { addTitleVideos } from '../work/titleWork'
import { useTitleWorkflow } from '../workflow/titleWorkflow'
import { BatchVideoTile } from './BatchVideoTile'

/** The videos that get titles, and the ways to add more. */
export function BatchVideoStrip() {
  const { t } = useTranslation()
  // `designed.includes(video)` compares objects, not ids, so `designed` has to hold the very
  // objects of `state.videos`. A copy would not be found, and its video would go without a
  // question.
  const { state, actions, designed } = useTitleWorkflow()
  const { videos, rendering } = state
  // Holds the video in question and opens the dialog as well: null means closed. Any change of the
  // dialog's openness sets it back to null, so cancelling forgets the video.
  const [asked, ask] = useState<TitleVideo | null>(null)
  return (
    <section className="grid grid-cols-1 gap-3">
      <div className="flex min-h-7 items-center gap-2">
        <h3 className="font-medium text-sm">{t('autoThumbnail.sectionVideo')}</h3>
        {videos.length > 0 && (
          <>
            <Badge variant="outline">{videos.length}</Badge>
            <ClearButton />
          </>
        )}
      </div>
      {videos.length > 0 && (
        <ul className="flex gap-3 overflow-x-auto p-1 pb-3">
          {videos.map((video) => (
            <BatchVideoTile
              key={video.id}
              video={video}
              onRemove={() =>
                designed.includes(video) ? ask(video) : actions.handleRemoveVideo(video.id)
              }
            />
          ))}
        </ul>
      )}
      <AddTiles />
      <Confirmation
        open={asked !== null}
        onOpenChange={() => ask(null)}
        title={t('editWorkflow.removeTitle')}
        description={t('titleWorkflow.removeDesc')}
        cancel={t('editWorkflow.cancel')}
      >
        <Button
          variant="destructive"
          disabled={rendering}
          onClick={() => {
            // `asked` is null while the dialog is closed, hence the check before its id is read.
            if (asked) actions.handleRemoveVideo(asked.id)
            // Closes the dialog, whose openness follows from `asked` alone.
            ask(null)
          }}
        >
          {t('editWorkflow.removeConfirm')}
        </Button>
      </Confirmation>
    </section>
  )
}

/** The list is that of the workflow too. */
function ClearButton() {
  const { t } = useTranslation()
  // Rendering disables both the button that opens the dialog and the one that confirms, so a
  // dialog already open when rendering starts cannot clear the list.
  const { state, actions, designed } = useTitleWorkflow()
  const [isAsking, setAsking] = useState(false)
  // Clearing asks in any case; this sentence is added once at least one video is in `designed`.
  const loss = designed.length > 0 ? t('exportWorkflow.clearLoss') : ''
  return (
    <>
      <Button
        variant="ghost"
        size="sm"
        className="ms-auto"
        disabled={state.rendering}
        onClick={() => setAsking(true)}
      >
        <Trash2 />
        {t('autoThumbnail.clearVideos')}
      </Button>
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={t('workflow.clearTitleVideo')}
        description={`${t('workflow.clearDesc', { count: state.videos.length })} ${loss}`}
        cancel={t('workflow.clearCancel')}
      >
        <Button
          variant="destructive"
          disabled={state.rendering}
          onClick={() => {
            // The strip shows this component only while it has videos, so the dialog goes with it
            // when the list becomes empty.
            setAsking(false)
            actions.handleClearVideos()
          }}
        >
          {t('workflow.clearConfirm')}
        </Button>
      </Confirmation>
    </>
  )
}

/**
 * Files picked here and videos generated in the project both arrive through handleAddVideos. The
 * picker is also given the paths already in the list.
 */
function AddTiles() {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const { state, actions } = useTitleWorkflow()
  // The import takes addTitleVideos itself rather than the workflow's action. Its result serves
  // the tile, which reads `progress` and `start`, and the line below, which gets all of it. Any
  // progress but null disables the tile, so it cannot start a second import meanwhile.
  const drive = useProjectDriveImport('video', 'title videos', addTitleVideos)
  return (
    <>
      <div className={ADD_TILE_GRID_CLASS}>
        <AddMediaButton type="video" onAddFiles={actions.handleAddVideos} />
        <GeneratedVideoPicker
          projectDir={dir}
          addedPaths={state.videos.map(({ path }) => path)}
          onAdd={actions.handleAddVideos}
        />
        <Button
          variant="ghost"
          className={ADD_TILE_CLASS}
          disabled={state.rendering || drive.progress !== null}
          onClick={drive.start}
        >
          {drive.progress ? <Spinner /> : <HardDriveDownload />}
          {t('settings.driveImport')}
        </Button>
      </div>
      <DriveImportLine {...drive} className="text-sm empty:hidden" />
    </>
  )
}
