import { Pause, Play } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../kit/controls/Button'
import { PlaybackTime } from './PlaybackTime'
import { UndoRedoBar } from './UndoRedoBar'

interface PlayerControlsProps
  extends ComponentProps<typeof PlaybackTime>,
    ComponentProps<typeof UndoRedoBar> {
  playing: boolean
  /** The video can't be played. */
  disabled: boolean
  onToggle(): void
}

/** Plays the video, tells the time, and takes steps back. */
export function PlayerControls({ playing, disabled, onToggle, ...props }: PlayerControlsProps) {
  const { t } = useTranslation()
  return (
    <>
      <Button
        variant="secondary"
        size="icon-lg"
        aria-label={t(playing ? 'videoEditor.player.pause' : 'videoEditor.player.play')}
        disabled={disabled}
        onClick={onToggle}
      >
        {playing ? <Pause /> : <Play />}
      </Button>
      <PlaybackTime videoRef={props.videoRef} duration={props.duration} />
      <UndoRedoBar {...props} />
    </>
  )
}
