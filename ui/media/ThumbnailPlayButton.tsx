/*
 * Draws a video's thumbnail as the face of a play button. The picture and a dark veil are laid
 * over the whole button, and the icon is positioned too and comes later in the markup, so it
 * paints above them. As there is no visible text, the aria-label joins the word for playing with
 * the file's base name, which tells the buttons of a list apart.
 */
import { Play } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../kit/controls/Button'
import { baseName } from '../kit/format'
import { LazyThumbnail } from './LazyThumbnail'

interface ThumbnailPlayButtonProps {
  /** Of a local video. */
  path: string
  /**
   * Left out, the button keeps its natural place in the tab order; -1 takes it out of that order.
   */
  tabIndex?: number
  onPlay(): void
}

export function ThumbnailPlayButton({ path, tabIndex, onPlay }: ThumbnailPlayButtonProps) {
  const { t } = useTranslation()
  return (
    <Button
      variant="secondary"
      size="icon-xl"
      aria-label={`${t('mediaPool.play')}: ${baseName(path)}`}
      tabIndex={tabIndex}
      onClick={onPlay}
    >
      <span className="absolute inset-0 overflow-hidden rounded-[inherit]">
        <LazyThumbnail path={path} />
        <span className="absolute inset-0 bg-black/35" />
      </span>
      <Play className="relative fill-white text-white opacity-100 forced-colors:fill-[CanvasText] forced-colors:text-[CanvasText]" />
    </Button>
  )
}
