import { Pause, Play } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../kit/controls/Button'
import { PlaybackTime } from './PlaybackTime'
import { UndoRedoBar } from './UndoRedoBar'

interface PlayerControlsProps
  extends ComponentProps<typeof PlaybackTime>,
    ComponentProps<typeof UndoRedoBar> {
  /** The video that is shown. */
  path: string
  playing: boolean
  /** The video can't be played. */
  disabled: boolean
  onToggle(): void
  /** Answers the paths of the videos that are others now, as does `onRedo`. */
  onUndo(): string[]
  onRedo(): string[]
  /** Shows another video. */
  onOpen(path: string): void
}

/** Plays the video, tells the time, and takes steps back. */
export function PlayerControls({ playing, disabled, onToggle, ...props }: PlayerControlsProps) {
  const { t } = useTranslation()

  /** The user is to see what has changed, also where that is another video. */
  const step = (take: () => string[]) => () => {
    const changed = take()
    if (changed[0] && !changed.includes(props.path)) props.onOpen(changed[0])
  }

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
      <UndoRedoBar {...props} onUndo={step(props.onUndo)} onRedo={step(props.onRedo)} />
    </>
  )
}
