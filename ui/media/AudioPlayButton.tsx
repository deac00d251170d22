import { Play, Square } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '../kit/controls/Button'
import { Spinner } from '../kit/controls/Spinner'
import { useMediaTexts } from './mediaTexts'
import { useLocalAudio } from './useLocalAudio'

/** Plays the sound of a local file, and stops it. */
export function AudioPlayButton({ path, ...props }: ButtonProps & { path: string }) {
  const { t } = useTranslation()
  const { copyingSound } = useMediaTexts()
  const { playing, isWaiting, toggle } = useLocalAudio(path)
  return (
    <Button
      variant="secondary"
      size="icon-xl"
      aria-label={t(playing ? 'mediaPool.stop' : 'mediaPool.play')}
      title={isWaiting ? copyingSound : undefined}
      onClick={toggle}
      {...props}
    >
      {isWaiting ? <Spinner /> : playing ? <Square /> : <Play />}
    </Button>
  )
}
