/*
 * Shows the state of `useLocalAudio` for one path as a button whose click toggles the sound. While
 * a copy is awaited the spinner takes precedence over both icons, and the title says why nothing
 * is heard yet.
 */
import { Play, Square } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '../kit/controls/Button'
import { Spinner } from '../kit/controls/Spinner'
import { labelFor } from '../kit/format'
import { useMediaTexts } from './mediaTexts'
import { useLocalAudio } from './useLocalAudio'

/**
 * Further props are spread after the button's own, so a caller can replace the size or the label,
 * but an `onClick` would replace `toggle` too.
 */
interface AudioPlayButtonProps extends ButtonProps {
  path: string
  /** Tells it from others in a list. */
  name?: string
}

/** Plays the sound of a local file, and stops it. */
export function AudioPlayButton({ path, name, ...props }: AudioPlayButtonProps) {
  const { t } = useTranslation()
  const { copyingSound } = useMediaTexts()
  const { playing, isWaiting, toggle } = useLocalAudio(path)
  const action = t(playing ? 'mediaPool.stop' : 'mediaPool.play')
  return (
    <Button
      variant="secondary"
      size="icon-xl"
      aria-label={labelFor(action, name)}
      title={isWaiting ? copyingSound : undefined}
      onClick={toggle}
      {...props}
    >
      {isWaiting ? <Spinner /> : playing ? <Square /> : <Play />}
    </Button>
  )
}
