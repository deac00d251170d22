import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useFileDrop } from '../kit/canvas/FileDropZone'
import { cn } from '../kit/cn'
import { Button } from '../kit/controls/Button'
import { labelFor } from '../kit/format'
import { MEDIA_EXTENSIONS, type MediaKind, pickMediaFiles } from './mediaFiles'

/** Turns a ghost button into a tile that adds something. */
export const ADD_TILE_CLASS =
  'h-full min-h-24 w-full flex-col whitespace-normal border-input border-dashed p-3 text-center text-muted-foreground hover:border-primary hover:bg-transparent hover:text-foreground sm:h-full sm:text-xs'

export const ADD_TILE_GRID_CLASS = 'grid gap-3 sm:grid-cols-3'

interface AddMediaButtonProps {
  type: MediaKind
  /** The list that it fills, where there are several. */
  name?: string
  onAddFiles(paths: string[]): void
}

/** Adds files of this device: they are dropped here, or picked after a click. */
export function AddMediaButton({ type, name, onAddFiles }: AddMediaButtonProps) {
  const { t } = useTranslation()
  const drop = useFileDrop({
    takes: type,
    extensions: MEDIA_EXTENSIONS[type],
    onFiles: onAddFiles,
  })
  const label = t(`mediaPool.add_${type}`)

  async function pick() {
    const paths = await pickMediaFiles(type)
    if (paths.length > 0) onAddFiles(paths)
  }

  return (
    <Button
      variant="ghost"
      className={cn(ADD_TILE_CLASS, drop.dragging && 'border-primary bg-primary/8 text-foreground')}
      title={t(`mediaPool.addHint_${type}`)}
      aria-label={labelFor(label, name)}
      onClick={pick}
      onDragEnter={drop.handleDragEnter}
      onDragOver={drop.handleDragOver}
      onDragLeave={drop.handleDragLeave}
      onDrop={drop.handleDrop}
    >
      <Plus />
      {label}
    </Button>
  )
}
