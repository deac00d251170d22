import { Pause, Play } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { PlaybackTime } from '../../../timeline/PlaybackTime'
import { formatTimecode } from '../../../timeline/times'
import { UndoRedoBar } from '../../../timeline/UndoRedoBar'
import { useSceneDetectorStore } from '../sceneWork'
import type { ScenePlayer } from './useScenePlayer'

/** Plays the video, takes steps back, and tells what will be saved. */
export function PlayerBar({ player }: { player: ScenePlayer }) {
  const { t } = useTranslation()
  const { state, history } = useSceneDetectorStore()
  const kept = player.segments.filter(({ dropped }) => !dropped)
  return (
    <>
      <Button
        variant="secondary"
        size="icon-lg"
        aria-label={t(player.playing ? 'editWorkflow.pause' : 'editWorkflow.play')}
        disabled={player.problem !== null}
        onClick={player.togglePlay}
      >
        {player.playing ? <Pause /> : <Play />}
      </Button>
      <PlaybackTime videoRef={player.videoRef} duration={player.duration} />
      <UndoRedoBar
        canUndo={history.canUndo && !state.busy}
        canRedo={history.canRedo && !state.busy}
        onUndo={history.handleUndo}
        onRedo={history.handleRedo}
      />
      <span className="grow truncate text-end text-muted-foreground text-sm tabular-nums">
        {t('editWorkflow.keptSummary', {
          count: kept.length,
          length: formatTimecode(kept.reduce((secs, { start, end }) => secs + end - start, 0)),
        })}
      </span>
    </>
  )
}
