import { Play } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../kit/controls/Button'
import { LazyThumbnail } from './LazyThumbnail'
import type { MediaKind } from './mediaFiles'

interface ThumbnailPlayButtonProps {
  type: MediaKind
  path: string
  onPlay(): void
}

export function ThumbnailPlayButton({ type, path, onPlay }: ThumbnailPlayButtonProps) {
  const { t } = useTranslation()
  return (
    <Button variant="secondary" size="icon-xl" aria-label={t('mediaPool.play')} onClick={onPlay}>
      {type === 'video' && (
        <span className="absolute inset-0 overflow-hidden rounded-[inherit]">
          <LazyThumbnail key={path} path={path} className="object-cover" />
          <span className="absolute inset-0 bg-black/35" />
        </span>
      )}
      <Play
        className={type === 'video' ? 'relative fill-white text-white opacity-100' : undefined}
      />
    </Button>
  )
}
