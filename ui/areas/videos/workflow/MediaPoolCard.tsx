/*
 * Draws one pool as a card with a header, its first few items and the tiles that add more. The
 * pool itself belongs to the caller: removing and adding go out through callbacks with the pool's
 * key, and the new items come back as props. The card keeps only what is open on screen, namely
 * the full list, the previewed item and, in the header, the question before clearing. Rows in the
 * card and in the full list are built by the same function, so both can preview and remove.
 */
import { ChevronRight, Music, Trash2, Video } from 'lucide-react'
import { type ReactNode, useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { PoolItem, PoolKey } from '../../../../common/videos'
import { cn } from '../../../kit/cn'
import { ScrollArea } from '../../../kit/content/ScrollArea'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { Card } from '../../../kit/controls/Card'
import { Spinner } from '../../../kit/controls/Spinner'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import {
  Dialog,
  DialogDescription,
  DialogHeader,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { ADD_TILE_CLASS, AddMediaButton } from '../../../media/AddMediaButton'
import { MediaPreviewDialog } from '../../../media/MediaPreviewDialog'
import { type MediaKind, playedFile } from '../../../media/mediaFiles'
import { DriveImportButton } from '../../drive/DriveImportButton'
import type { DriveImport } from '../../drive/useDriveImport'
import { PoolItemRow } from './PoolItemRow'

/**
 * Rows that show in the card itself; the rest are reached through the dialog.
 */
const INLINE_POOL_ROWS = 3

interface MediaPoolCardProps {
  poolKey: PoolKey
  type: MediaKind
  label: string
  description: string
  items: PoolItem[]
  /**
   * Takes a list, so that one row and the whole pool can be removed by the same call.
   */
  onRemove(poolKey: PoolKey, ids: string[]): void
  onAddFiles(poolKey: PoolKey, paths: string[]): void
  driveImport: DriveImport
  /** A tile that adds from elsewhere, in the look of `ADD_TILE_CLASS`. */
  children?: ReactNode
}

/** One of the six pools: what is in it, and the ways to add more. */
export function MediaPoolCard(props: MediaPoolCardProps) {
  const { poolKey, type, label, description, items, onRemove, onAddFiles, driveImport, children } =
    props
  const { t } = useTranslation()
  const [showsAll, setShowsAll] = useState(false)
  // Holds the item itself, not its id, so an open preview stays even if the item leaves the pool
  // meanwhile. Null means that no preview is open.
  const [previewed, setPreviewed] = useState<PoolItem | null>(null)
  // Rows know only their own id, so the pool's key is added here. The function stays the same
  // between renders as long as `onRemove` and the key do.
  const removeOne = useCallback((id: string) => onRemove(poolKey, [id]), [onRemove, poolKey])

  // Keyed by id, so a row keeps its state when an item before it is removed.
  const rows = (shown: PoolItem[]) =>
    shown.map((item) => (
      <PoolItemRow
        key={item.id}
        item={item}
        type={type}
        onRemove={removeOne}
        onPreview={setPreviewed}
      />
    ))
  // With 5 items, 3 rows show and the button offers 2 more. With 3 or fewer this is zero or
  // negative, and no button appears.
  const hidden = items.length - INLINE_POOL_ROWS
  return (
    <Card className={cn('@container gap-3 p-4', items.length === 0 && 'bg-card/50')}>
      <PoolHeader
        type={type}
        label={label}
        description={description}
        items={items}
        onClear={() =>
          onRemove(
            poolKey,
            items.map(({ id }) => id),
          )
        }
      />
      {items.length > 0 && <ul>{rows(items.slice(0, INLINE_POOL_ROWS))}</ul>}
      {hidden > 0 && (
        <Button
          variant="ghost"
          size="sm"
          className="w-full"
          aria-label={`${t(`mediaPool.viewMore_${type}`, { count: hidden })}: ${label}`}
          onClick={() => setShowsAll(true)}
        >
          {t(`mediaPool.viewMore_${type}`, { count: hidden })}
          <ChevronRight />
        </Button>
      )}
      <div className={cn('grid grid-cols-2 gap-3', children && '@sm:grid-cols-3')}>
        <AddMediaButton
          type={type}
          name={label}
          onAddFiles={(paths) => onAddFiles(poolKey, paths)}
        />
        <DriveImportButton
          driveImport={driveImport}
          variant="ghost"
          className={ADD_TILE_CLASS}
          aria-label={`${t('settings.driveImportHint')}: ${label}`}
        />
        {children && <div className="@sm:col-span-1 col-span-2">{children}</div>}
      </div>

      <Dialog open={showsAll} onOpenChange={setShowsAll}>
        <DialogPopup className="max-w-md">
          <DialogHeader>
            <DialogTitle>{label}</DialogTitle>
            <DialogDescription>{description}</DialogDescription>
          </DialogHeader>
          <ScrollArea className="h-auto max-h-[60vh]" scrollFade>
            <ul className="px-4 pb-4">{rows(items)}</ul>
          </ScrollArea>
        </DialogPopup>
      </Dialog>
      <MediaPreviewDialog
        file={previewed && playedFile(previewed)}
        onClose={() => setPreviewed(null)}
      />
    </Card>
  )
}

interface PoolHeaderProps {
  type: MediaKind
  label: string
  description: string
  items: PoolItem[]
  /**
   * Called only once the user has confirmed, so the card can remove the items without asking
   * again.
   */
  onClear(): void
}

/**
 * Names the pool, counts its items and offers to clear it. While clips are being normalized, a
 * second badge with a spinner shows how many are left in that state.
 */
function PoolHeader({ type, label, description, items, onClear }: PoolHeaderProps) {
  const { t } = useTranslation()
  // Clearing empties the whole pool at once, so the button only opens a question.
  const [isAsking, setAsking] = useState(false)
  const Icon = type === 'video' ? Video : Music
  const countOf = (status: PoolItem['normalizeStatus']) =>
    items.filter(({ normalizeStatus }) => normalizeStatus === status).length
  const normalizing = countOf('normalizing')
  // An empty pool needs the first check, since 0 done of 0 items would otherwise count as done.
  // With 4 items of which 3 are done, the count keeps its plain colour until the last one is done
  // too.
  const isDone = items.length > 0 && countOf('done') === items.length
  return (
    <header className="flex items-center gap-3">
      <span className="rounded-lg bg-primary/12 p-2 text-primary">
        <Icon aria-hidden className="size-4" />
      </span>
      <div className="min-w-0 grow">
        <h3 className="font-medium text-sm">{label}</h3>
        <p className="text-muted-foreground text-xs">{description}</p>
      </div>
      {items.length > 0 && (
        <Button
          variant="ghost"
          size="xs"
          className="text-muted-foreground hover:text-destructive-foreground"
          aria-label={`${t('mediaPool.clearAll')}: ${label}`}
          onClick={() => setAsking(true)}
        >
          <Trash2 />
          {t('mediaPool.clearAll')}
        </Button>
      )}
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={t(type === 'video' ? 'workflow.clearTitleVideo' : 'workflow.clearTitleAudio')}
        description={t('workflow.clearDesc', { count: items.length })}
        cancel={t('workflow.clearCancel')}
      >
        <Button
          variant="destructive"
          onClick={() => {
            // The question has to be closed by hand: it is rendered even when the pool is empty,
            // so it would otherwise stay open after clearing and ask about 0 items.
            setAsking(false)
            onClear()
          }}
        >
          {t('workflow.clearConfirm')}
        </Button>
      </Confirmation>
      {normalizing > 0 && (
        <Badge variant="secondary">
          <Spinner />
          {normalizing}
        </Badge>
      )}
      <Badge variant="outline" className={cn(isDone && 'text-success-foreground')}>
        {items.length}
      </Badge>
    </header>
  )
}
