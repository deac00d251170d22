/*
 * Draws the playback controls and, beside them, how many parts are kept and how long these are
 * together. Playing comes from the player passed in, undo and redo from the shared store. All
 * handlers go on as they are; just the two step flags are narrowed here.
 */
import { useTranslation } from 'react-i18next'
import { clipSecs } from '../../../../common/scenes/edits'
import { PlayerControls } from '../../../timeline/PlayerControls'
import { formatTimecode } from '../../../timeline/times'
import { isLocked, type SceneVideo } from '../work/sceneVideo'
import { useSceneDetectorStore } from '../work/sceneWork'
import type { ScenePlayer } from './useScenePlayer'

interface PlayerBarProps {
  video: SceneVideo
  player: ScenePlayer
  onOpen(path: string): void
}

/** Plays the video, takes steps back, and tells what will be saved. */
export function PlayerBar({ video, player, onOpen }: PlayerBarProps) {
  const { path, edits } = video
  const { t } = useTranslation()
  const { state, history } = useSceneDetectorStore()
  // While the video is locked no step back or forth is offered, whatever the history holds.
  const canStep = !isLocked(state, path)
  // Dropped parts count neither in number nor in length: clips of 4 and 6 seconds beside a dropped
  // one give 2 and 10 seconds.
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
          length: formatTimecode(kept.reduce((secs, part) => secs + clipSecs(edits, part), 0)),
        })}
      </span>
    </>
  )
}
