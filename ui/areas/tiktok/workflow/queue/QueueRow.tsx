import { FileName } from '../../../../kit/content/FileName'
import { ThumbnailPlayButton } from '../../../../media/ThumbnailPlayButton'
import type { UploadRow } from '../../work/tiktokState'
import { QueueRowActions, QueueRowNotes } from './QueueRowState'
import { useRowTexts } from './useRowTexts'

interface QueueRowProps {
  row: UploadRow
  /** Of the group in which it stands. */
  day: string
  hideProfile: boolean
  onCancel(): void
  onPreview(row: UploadRow): void
}

/** One video: where it goes, when it is to be seen there, and what has come in its way. */
export function QueueRow({ row, day, hideProfile, onCancel, onPreview }: QueueRowProps) {
  const { videoPath, videoName } = row
  const texts = useRowTexts(row, day)
  return (
    <li className="flex items-center gap-3 border-t py-2 first:border-t-0">
      <ThumbnailPlayButton path={videoPath} onPlay={() => onPreview(row)} />
      <div className="grid min-w-0 grow gap-0.5">
        <FileName className="font-medium text-sm">{videoName}</FileName>
        <p className="text-muted-foreground text-xs">
          {[hideProfile ? '' : texts.account, texts.when].filter(Boolean).join(' · ')}
        </p>
        <QueueRowNotes row={row} texts={texts} />
      </div>
      <QueueRowActions row={row} texts={texts} onCancel={onCancel} />
    </li>
  )
}
