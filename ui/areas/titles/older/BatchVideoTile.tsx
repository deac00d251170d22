/*
 * Draws one video of the strip: its picture, which selects it when pressed, a button to remove it,
 * its name and any fault. A badge on the picture tells how its export stands, worked out from the
 * run, the plan and the last summary instead of being kept on the video.
 */
import { CircleAlert, CircleCheck, Pencil, Trash2 } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { FileFault } from '../../../media/FileFault'
import { LazyThumbnail } from '../../../media/LazyThumbnail'
import type { TitleVideo } from '../work/titleVideo'
import { useTitleWorkflow } from '../workflow/titleWorkflow'

interface BatchVideoTileProps {
  video: TitleVideo
  /**
   * The tile only passes the wish on; whether to ask first is decided by its parent.
   */
  onRemove(): void
}

/** A video to choose, whose text is then edited. */
export function BatchVideoTile({ video, onRemove }: BatchVideoTileProps) {
  const { t } = useTranslation()
  const { state, actions } = useTitleWorkflow()
  const editing = t('autoThumbnail.videoActive')
  // With nothing selected the right side is undefined, so no tile is marked.
  const isSelected = video.id === state.selectedVideo?.id
  // The remove button lies beside the selecting one, since HTML allows no button within another.
  // LazyThumbnail has the fault as its key and so mounts anew, trying the picture again, when the
  // fault changes.
  return (
    <li className="relative grid w-24 shrink-0 grid-cols-1 content-start gap-1.5">
      <button
        type="button"
        aria-pressed={isSelected}
        aria-label={isSelected ? `${video.fileName}: ${editing}` : video.fileName}
        onClick={() => actions.handleSelectVideo(video.id)}
        className={cn(
          'focus-ring relative aspect-9/16 overflow-hidden rounded-lg border bg-muted',
          isSelected ? 'border-primary ring-2 ring-primary/40' : 'opacity-70 hover:opacity-100',
        )}
      >
        <LazyThumbnail key={video.fault} path={video.path} />
        <span className="absolute start-1 top-1 forced-color-adjust-none rounded-full bg-black/60 p-1 text-white empty:hidden *:size-4">
          <RenderStageBadge video={video} />
        </span>
        {isSelected && (
          <span className="absolute inset-x-0 bottom-0 flex items-center justify-center gap-1 bg-primary py-1 text-primary-foreground text-xs">
            <Pencil aria-hidden className="size-3" />
            {editing}
          </span>
        )}
      </button>
      <Button
        variant="secondary"
        size="icon-xs"
        className="absolute end-1 top-1"
        aria-label={`${t('autoThumbnail.removeVideo')}: ${video.fileName}`}
        title={t('autoThumbnail.removeVideo')}
        disabled={state.rendering}
        onClick={onRemove}
      >
        <Trash2 />
      </Button>
      <span
        title={video.fileName}
        className={cn(
          'wrap-anywhere line-clamp-2 text-xs',
          isSelected && 'font-medium text-primary',
        )}
      >
        {video.fileName}
      </span>
      {video.fault && <FileFault fault={video.fault} name={video.fileName} />}
    </li>
  )
}

/** How far the video is; nothing while it waits. */
function RenderStageBadge({ video }: { video: TitleVideo }) {
  const { t } = useTranslation()
  const { state, plan } = useTitleWorkflow()
  const { run, summary } = state
  // The count of finished videos is also the index of the current one: with done at 1, videos[1]
  // gets the spinner. Past the last video the index finds nothing. This check comes first, so a
  // video that is made again spins even if it counts as done.
  if (run?.videos[run.done]?.id === video.id) return <Spinner />
  if (plan.done.includes(video)) {
    return <CircleCheck aria-label={t('exportWorkflow.exported')} className="text-green-400" />
  }
  // Failures carry a path, so they are matched by it and not by the id. They come after plan.done,
  // so a video that is done shows no old failure.
  const hasFailed = summary?.failures.some(({ path }) => path === video.path)
  // Where this is false or undefined nothing is drawn, and the empty:hidden of the surrounding
  // span removes the dark circle as well.
  return hasFailed && <CircleAlert aria-label={t('autoThumbnail.batchFailed')} />
}
