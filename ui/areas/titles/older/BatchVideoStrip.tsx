/*
 * Shows the chosen videos as a row of tiles and offers three ways to add more: files, videos made
 * earlier and Drive. Removing goes through one question, whose state says what it is about: a
 * single video, all of them or, when null, nothing. A video without a design of its own is removed
 * at once, while clearing the list asks each time.
 */
import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { ADD_TILE_CLASS, ADD_TILE_GRID_CLASS, AddMediaButton } from '../../../media/AddMediaButton'
import { useOpenProject } from '../../../project/activeProject'
import { GeneratedVideoPicker } from '../../../project/outputs/GeneratedVideoPicker'
import { DriveImportButton } from '../../drive/DriveImportButton'
import { useProjectDriveImport } from '../../drive/useProjectDriveImport'
import type { TitleVideo } from '../work/titleVideo'
import { addTitleVideos } from '../work/titleWork'
import { useTitleWorkflow } from '../workflow/titleWorkflow'
import { BatchVideoTile } from './BatchVideoTile'

/** The videos that get titles, and the ways to add more. */
export function BatchVideoStrip() {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  // Tiles look themselves up in designed by identity, so it has to hold the same objects as
  // videos, not copies.
  const { state, actions, designed } = useTitleWorkflow()
  // While rendering, clearing, the Drive import and the confirming button are disabled. The last
  // one matters for a question that was already open when the export began.
  const { videos, rendering } = state
  // Imported videos enter through addTitleVideos, those of the other two ways through
  // handleAddVideos.
  const driveImport = useProjectDriveImport('video', 'title videos', addTitleVideos)
  /** Before what the user has written goes with it, in the workflow too. */
  const [asked, ask] = useState<TitleVideo | 'all' | null>(null)

  // Joins the question about all videos, and warns only if at least one of them is designed.
  const loss = designed.length > 0 ? t('exportWorkflow.clearLoss') : ''

  function remove() {
    // Closes the question first. That doesn't change asked within this call, which keeps the value
    // of its render, so the lines below still know what to remove.
    ask(null)
    if (asked === 'all') actions.handleClearVideos()
    else if (asked) actions.handleRemoveVideo(asked.id)
  }
  // The dialog is open whenever asked isn't null. Its onOpenChange ignores the new state and
  // closes, since opening happens only through ask, from the clear button or a tile.
  return (
    <section className="grid grid-cols-1 gap-3">
      <div className="flex min-h-7 items-center gap-2">
        <h3 className="font-medium text-sm">{t('autoThumbnail.sectionVideo')}</h3>
        {videos.length > 0 && (
          <>
            <Badge variant="outline">{videos.length}</Badge>
            <Button
              variant="ghost"
              size="sm"
              className="ms-auto"
              disabled={rendering}
              onClick={() => ask('all')}
            >
              <Trash2 />
              {t('autoThumbnail.clearVideos')}
            </Button>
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
      <div className={ADD_TILE_GRID_CLASS}>
        <AddMediaButton type="video" onAddFiles={actions.handleAddVideos} />
        <GeneratedVideoPicker
          projectDir={dir}
          addedPaths={videos.map(({ path }) => path)}
          onAdd={actions.handleAddVideos}
        />
        <DriveImportButton
          driveImport={driveImport}
          disabled={rendering}
          variant="ghost"
          className={ADD_TILE_CLASS}
        />
      </div>
      <Confirmation
        open={asked !== null}
        onOpenChange={() => ask(null)}
        title={t(asked === 'all' ? 'workflow.clearTitleVideo' : 'editWorkflow.removeTitle')}
        description={
          asked === 'all'
            ? `${t('workflow.clearDesc', { count: videos.length })} ${loss}`
            : t('titleWorkflow.removeDesc')
        }
        cancel={t('editWorkflow.cancel')}
      >
        <Button variant="destructive" disabled={rendering} onClick={remove}>
          {t(asked === 'all' ? 'workflow.clearConfirm' : 'editWorkflow.removeConfirm')}
        </Button>
      </Confirmation>
    </section>
  )
}
