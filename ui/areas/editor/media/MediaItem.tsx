/*
 * Draws one library file, either as a tile or as a row. In both, `AddButton` wraps the picture and
 * the name and makes them clickable and draggable, while the usage badge and the small actions are
 * its siblings, because a button may not hold other buttons. Each `li` carries the asset's id in
 * `data-asset`, by which the media panel finds it again to scroll to it or to move the focus.
 */
import { Plus, Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'
import { FileName } from '../../../kit/content/FileName'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { FileFault } from '../../../media/FileFault'
import { formatClockTime } from '../../../timeline/times'
import { type EditorAsset, isUsable } from '../document/editorDocument'
import { AssetThumbnail } from './AssetThumbnail'
import { startAssetDrag } from './assetDrag'
import { FindFileButton } from './FindFileButton'

interface MediaItemProps {
  asset: EditorAsset
  /** How many clips show it. */
  usage: number
  /**
   * Neither callback takes an id, as `MediaGroup` has already bound them to this asset.
   */
  onAdd(): void
  onRemove(): void
}

/** Seen while the pointer or the keyboard is on the item. */
const ON_DEMAND = 'opacity-0 group-focus-within:opacity-100 group-hover:opacity-100'

/** A file as a picture with its name below. */
export function MediaTile({ asset, usage, onAdd, onRemove }: MediaItemProps) {
  // The find button may sit inside `AddButton` here because both ask `isUsable`: for a file that
  // isn't usable, `AddButton` is a plain `div`, so no button ends up within another. The duration
  // is left out for a file with a fault, and so is the add action.
  const { t } = useTranslation()
  return (
    <li data-asset={asset.id} className="group relative min-w-0">
      <AddButton asset={asset} onAdd={onAdd} className="grid w-full grid-cols-1 gap-1">
        <span className="relative aspect-3/4 overflow-hidden rounded-lg bg-foreground/8">
          <AssetThumbnail asset={asset} />
          {!asset.fault && (
            <span className="absolute end-1 bottom-1 rounded-sm bg-black/70 px-1 text-white text-xs tabular-nums">
              {formatClockTime(asset.durationSec)}
            </span>
          )}
        </span>
        <span className="grid min-w-0 grid-cols-1 px-0.5 text-xs [&>button]:whitespace-normal">
          <span title={asset.name} className="wrap-anywhere line-clamp-2">
            {asset.name}
          </span>
          {asset.fault && <FileFault fault={asset.fault} name={asset.name} />}
          {!isUsable(asset) && (
            <FindFileButton
              asset={asset}
              className="mt-1 max-w-full justify-self-start px-1 [&>svg]:hidden"
            />
          )}
        </span>
      </AddButton>
      <UsageBadge usage={usage} className="absolute start-1 top-1" />
      <div className={cn('absolute end-1 top-1 flex gap-1', ON_DEMAND)}>
        {!asset.fault && (
          <ItemAction label={t('videoEditor.media.addToTimeline')} asset={asset} onClick={onAdd}>
            <Plus />
          </ItemAction>
        )}
        <ItemAction label={t('videoEditor.media.remove')} asset={asset} onClick={onRemove}>
          <Trash2 />
        </ItemAction>
      </div>
    </li>
  )
}

/** The same on one line. */
export function MediaRow({ asset, usage, onAdd, onRemove }: MediaItemProps) {
  // There is no separate add action here, as a click on the row's main part does the same. The
  // find button stands outside that part to keep the row on one line. The remove button is hidden
  // by opacity alone, so it keeps its place, nothing shifts on hover, and the keyboard can still
  // reach it.
  const { t } = useTranslation()
  return (
    <li
      data-asset={asset.id}
      className="group flex min-w-0 items-center gap-1 rounded-lg hover:bg-accent/50"
    >
      <AddButton asset={asset} onAdd={onAdd} className="flex grow items-center gap-2 p-1">
        <span className="relative h-8 w-12 shrink-0 overflow-hidden rounded-md bg-foreground/8">
          <AssetThumbnail asset={asset} />
        </span>
        <span className="grid min-w-0 grow grid-cols-1 text-sm [&>button]:whitespace-normal">
          <FileName>{asset.name}</FileName>
          {asset.fault && <FileFault fault={asset.fault} name={asset.name} />}
        </span>
        {!asset.fault && (
          <span className="text-muted-foreground text-xs tabular-nums">
            {formatClockTime(asset.durationSec)}
          </span>
        )}
      </AddButton>
      <UsageBadge usage={usage} />
      {!isUsable(asset) && <FindFileButton asset={asset} />}
      <div className={ON_DEMAND}>
        <ItemAction label={t('videoEditor.media.remove')} asset={asset} onClick={onRemove}>
          <Trash2 />
        </ItemAction>
      </div>
    </li>
  )
}

interface AddButtonProps {
  asset: EditorAsset
  onAdd(): void
  className: string
  children: ReactNode
}

/** A file that can't be used can't be put on the timeline either. */
function AddButton({ asset, onAdd, className, children }: AddButtonProps) {
  // Called before the early return, so that the hooks stay the same when a file becomes usable or
  // stops being so.
  const { t } = useTranslation()
  // The content stays, but there is nothing to click, drag or reach with the Tab key.
  if (!isUsable(asset)) return <div className={cn('min-w-0', className)}>{children}</div>
  return (
    <button
      type="button"
      draggable
      title={t('videoEditor.media.addToTimeline')}
      onDragStart={(event) => startAssetDrag(event, asset.id)}
      onClick={onAdd}
      className={cn('focus-ring min-w-0 rounded-lg text-start', className)}
    >
      {children}
    </button>
  )
}

/**
 * Shared by the add and remove actions, which differ in label, icon and handler.
 */
interface ItemActionProps {
  label: string
  asset: EditorAsset
  onClick(): void
  children: ReactNode
}

/**
 * The accessible name joins the action with the file, as in `Xoá: film.mp4`, since a list holds
 * the same action many times over. The tooltip is the short label, as the pointer already shows
 * which file is meant.
 */
const ItemAction = ({ label, asset, onClick, children }: ItemActionProps) => (
  <Button
    variant="secondary"
    size="icon-xs"
    title={label}
    aria-label={`${label}: ${asset.name}`}
    onClick={onClick}
  >
    {children}
  </Button>
)

function UsageBadge({ usage, className }: { usage: number; className?: string }) {
  const { t } = useTranslation()
  // An unused file gets no badge at all instead of a 0. In a tile the number follows the name
  // directly, so the text of a file used twice ends in `film.mp42`.
  if (usage === 0) return null
  return (
    <Badge
      variant="secondary"
      className={className}
      title={t('videoEditor.media.inUse', { num: usage })}
    >
      {usage}
    </Badge>
  )
}
