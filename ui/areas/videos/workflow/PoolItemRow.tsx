import { Trash2 } from 'lucide-react'
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import type { PoolItem } from '../../../../common/videos'
import { CutText } from '../../../kit/content/CutText'
import { FileName } from '../../../kit/content/FileName'
import { Button } from '../../../kit/controls/Button'
import { firstWords } from '../../../kit/format'
import { AudioPlayButton } from '../../../media/AudioPlayButton'
import { type MediaKind, playedFile } from '../../../media/mediaFiles'
import { ThumbnailPlayButton } from '../../../media/ThumbnailPlayButton'
import { PoolItemStatus } from './PoolItemStatus'

interface PoolItemRowProps {
  item: PoolItem
  type: MediaKind
  /** What is said in it, where that is known: it tells more than the name of the file. */
  words?: string
  onRemove(id: string): void
  /** For video; a sound plays in its row. */
  onPreview(item: PoolItem): void
}

/** An entry of a list. A pool may hold hundreds, so give it functions that stay the same. */
export const PoolItemRow = memo(({ item, type, words, onRemove, onPreview }: PoolItemRowProps) => {
  const { t } = useTranslation()
  const name = words ? firstWords(words) : item.fileName
  return (
    <li className="flex items-center gap-3 rounded-lg p-1 hover:bg-accent/50">
      {type === 'audio' ? (
        <AudioPlayButton path={playedFile(item).path} name={name} />
      ) : (
        <ThumbnailPlayButton
          key={item.fileState} // another one has another picture
          path={item.originalPath} // each run makes new copies, and their pictures are the same
          onPlay={() => onPreview(item)}
        />
      )}
      {words ? (
        <CutText className="grow text-sm">{words}</CutText>
      ) : (
        <FileName className="grow text-sm">{item.fileName}</FileName>
      )}
      <PoolItemStatus item={item} type={type} />
      <Button
        variant="ghost"
        size="icon-sm"
        className="text-muted-foreground hover:text-destructive-foreground"
        aria-label={`${t('sceneDetector.removeVideo')}: ${name}`}
        title={t('sceneDetector.removeVideo')}
        onClick={() => onRemove(item.id)}
      >
        <Trash2 />
      </Button>
    </li>
  )
})
