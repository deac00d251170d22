/*
 * Draws one row of the video list: a thumbnail and a button that both open the editor, the file
 * name, and a button that removes the video. Below the name stands either the fault or what the
 * caller passes as children, never both. The row holds no state and leaves any question before
 * removal to `VideoList`.
 */
import { Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { FileName } from '../../kit/content/FileName'
import { Button } from '../../kit/controls/Button'
import { baseName } from '../../kit/format'
import { FileFault } from '../../media/FileFault'
import { LazyThumbnail } from '../../media/LazyThumbnail'
import type { VideoFault } from '../../media/videoFiles'

interface VideoCardProps {
  path: string
  /**
   * Also serves as the key of the thumbnail, so that React mounts a fresh one when a fault
   * appears, changes or goes away, rather than keeping the old one's state.
   */
  fault?: VideoFault
  /** Says what the user can do with it. */
  edit: string
  /**
   * Blocks only the removal; the editor can still be opened meanwhile.
   */
  isBusy: boolean
  onEdit(path: string): void
  onRemove(): void
  /** What it is and what will become of it, while it can be used. */
  children: ReactNode
}

/** One video of the list. */
export function VideoCard(props: VideoCardProps) {
  const { path, fault, edit, isBusy, onEdit, onRemove, children } = props
  const { t } = useTranslation()
  // Goes into the label of each button, since otherwise a screen reader would read the same words
  // in every row.
  const name = baseName(path)
  // `VideoList` finds the row through `li[data-path]` to move the focus before a removal, so
  // element and attribute have to stay as they are.
  return (
    <li data-path={path} className="flex items-center gap-3 rounded-lg p-1 hover:bg-accent/50">
      <button
        type="button"
        title={edit}
        aria-label={`${edit}: ${name}`}
        onClick={() => onEdit(path)}
        className="focus-ring relative size-12 shrink-0 overflow-hidden rounded-lg bg-muted"
      >
        <LazyThumbnail key={fault} path={path} />
      </button>
      <div className="grid min-w-0 grow gap-0.5">
        <FileName className="font-medium text-sm">{name}</FileName>
        {fault ? (
          <FileFault fault={fault} name={name} />
        ) : (
          <p className="flex gap-2 whitespace-nowrap text-muted-foreground text-xs tabular-nums">
            {children}
          </p>
        )}
      </div>
      <div className="flex shrink-0 items-center">
        <Button
          variant="ghost"
          size="sm"
          aria-label={`${t('editWorkflow.cardEdit')}: ${name}`}
          onClick={() => onEdit(path)}
        >
          {t('editWorkflow.cardEdit')}
        </Button>
        <Button
          variant="ghost"
          size="icon-sm"
          className="text-muted-foreground hover:text-destructive-foreground"
          aria-label={`${t('sceneDetector.removeVideo')}: ${name}`}
          title={t('sceneDetector.removeVideo')}
          disabled={isBusy}
          onClick={onRemove}
        >
          <Trash2 />
        </Button>
      </div>
    </li>
  )
}

/** Says of a video that the user has worked on it. */
export const DoneMark = ({ children }: { children: string }) => (
  <span className="text-foreground before:me-1.5 before:mb-0.5 before:inline-block before:size-1.5 before:rounded-full before:bg-success">
    {children}
  </span>
)
