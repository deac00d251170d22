import { useTranslation } from 'react-i18next'
import { PlayerControls } from '../../../timeline/PlayerControls'
import { formatTimecode } from '../../../timeline/times'
import { isLocked } from '../work/sceneVideo'
import { useSceneDetectorStore } from '../work/sceneWork'
import type { ScenePlayer } from './useScenePlayer'

interface PlayerBarProps {
  path: string
  player: ScenePlayer
  onOpen(path: string): void
}

/** Plays the video, takes steps back, and tells what will be saved. */
export function PlayerBar({ path, player, onOpen }: PlayerBarProps) {
  const { t } = useTranslation()
  const { state, history } = useSceneDetectorStore()
  const canStep = !isLocked(state, path)
  const kept = player.segments.filter(({ dropped }) => !dropped)
  return (
    <>
      <PlayerControls
        path={path}
        videoRef={player.videoRef}
        duration={player.duration}
        playing={player.playing}
        disabled={player.problem !== null}
        onToggle={player.togglePlay}
        canUndo={history.canUndo && canStep}
        canRedo={history.canRedo && canStep}
        onUndo={history.handleUndo}
        onRedo={history.handleRedo}
        onOpen={onOpen}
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
