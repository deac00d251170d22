/*
 * Shows one video above its timeline and turns what the user does there into changes of the store.
 * `useScenePlayer` supplies playback, duration, cuts and segments; the timeline, the cut button
 * and the typed times all send a new list of cuts through `changeCuts`, while trimming goes to the
 * video's edits instead. The selected scene is kept here as an index and shared by the timeline
 * and `SceneTimes`.
 */
import { Pause, Play, Scissors } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { MIN_PART_GAP, partOverrideTools } from '../../../../common/scenes/edits'
import { Skeleton } from '../../../kit/content/Skeleton'
import { Button } from '../../../kit/controls/Button'
import { VideoProblemNotice } from '../../../media/VideoProblemNotice'
import { PlaybackTime } from '../../../timeline/PlaybackTime'
import { timeOf } from '../../../timeline/player'
import { TimeField } from '../../../timeline/TimeField'
import { formatTimecode } from '../../../timeline/times'
import { canCutAt, moveCut, toTypedCuts, trimTo } from '../editor/trimming'
import { type ScenePlayer, useScenePlayer } from '../editor/useScenePlayer'
import { SceneTimeline } from '../timeline/SceneTimeline'
import { isLocked, type SceneVideo } from '../work/sceneVideo'
import { useSceneDetectorStore } from '../work/sceneWork'

/** A video over its scenes. */
export function SceneCutEditor({ video }: { video: SceneVideo }) {
  const { t } = useTranslation()
  const { state, actions } = useSceneDetectorStore()
  const player = useScenePlayer(video)
  // An index into `segments`. It is not adjusted when cuts go away, so it can point past the end;
  // `SceneTimes` allows for that.
  const [selected, select] = useState<number | null>(null)
  const { path, edits } = video
  const { duration, segments, cuts, rangeStart, rangeEnd, videoRef } = player
  const disabled = isLocked(state, path)
  // Takes the complete list of cut times, not one change, so a caller must pass on the cuts that
  // it wants to keep.
  const changeCuts = (times: number[]) => actions.handleUpdateCuts(path, toTypedCuts(times))

  function cutHere() {
    // Taken from the video element at the moment of the click, not from rendered state, so the cut
    // falls where playback really is.
    const time = videoRef.current ? timeOf(videoRef.current) : 0
    // A place that `canCutAt` refuses is passed over without a message. The new time goes to the
    // end of the list, so `changeCuts` can get times that are out of order.
    if (canCutAt(time, rangeStart, cuts, rangeEnd)) changeCuts([...cuts, time])
  }
  // On a problem the video is hidden but stays mounted, so `videoRef` keeps its element. The
  // timeline needs a duration above 0; until then a skeleton holds its place, unless there is a
  // problem to show. `clipTools` has one entry for each segment, in the same order.
  return (
    <div className="grid grid-cols-1 gap-3">
      <div className="flex justify-center overflow-hidden rounded-xl bg-black">
        <video
          {...player.media}
          hidden={player.problem !== null}
          className="max-h-[45vh] min-h-40 max-w-full cursor-pointer"
        >
          <track kind="captions" />
        </video>
        {player.problem && <VideoProblemNotice problem={player.problem} className="h-40" />}
      </div>
      {duration > 0 ? (
        <SceneTimeline
          path={path}
          size={player.size}
          duration={duration}
          videoRef={videoRef}
          cuts={cuts}
          segments={segments}
          selected={selected}
          disabled={disabled}
          rangeStart={rangeStart}
          rangeEnd={rangeEnd}
          dropped={edits.dropped}
          clipTools={segments.map((segment) => partOverrideTools(edits, segment))}
          onSeek={player.seek}
          onSelectScene={select}
          onChangeCuts={changeCuts}
          onTrimChange={(start, end) =>
            actions.handleUpdateEdits(path, trimTo(start, end, duration))
          }
        >
          <Button
            variant="secondary"
            size="icon"
            aria-label={t(player.playing ? 'editWorkflow.pause' : 'editWorkflow.play')}
            onClick={player.togglePlay}
          >
            {player.playing ? <Pause /> : <Play />}
          </Button>
          <PlaybackTime videoRef={videoRef} duration={duration} />
          <span className="grow text-muted-foreground text-sm">
            {t('sceneDetector.scenesCount', { count: segments.length })}
          </span>
          <Button variant="outline" size="sm" disabled={disabled} onClick={cutHere}>
            <Scissors />
            {t('sceneDetector.addCut')}
          </Button>
        </SceneTimeline>
      ) : (
        player.problem === null && <Skeleton className="h-[106px]" />
      )}
      <SceneTimes
        player={player}
        index={selected}
        disabled={disabled}
        onMove={(from, to) => changeCuts(moveCut(cuts, from, to, duration))}
      />
    </div>
  )
}

interface SceneTimesProps {
  player: ScenePlayer
  /** Of the selected scene. */
  index: number | null
  disabled: boolean
  /** Moves a cut. */
  onMove(from: number, to: number): void
}

/** When the selected scene begins and ends, to be typed. */
function SceneTimes({ player, index, disabled, onMove }: SceneTimesProps) {
  const { t } = useTranslation()
  const { segments, duration } = player
  const last = segments.length - 1
  // With three scenes, an index of 4 becomes 2, the last. No selection gives -1, and so does an
  // empty list, where `last` is -1; neither finds a scene, so the tips are shown.
  const place = index === null ? -1 : Math.min(index, last)
  const scene = segments[place]
  if (!scene) {
    const tips = ['tipSelect', 'tipDrag', 'tipDelete'] as const
    return (
      <p className="text-muted-foreground text-sm">
        {tips.map((tip) => t(`sceneDetector.${tip}`)).join(' · ')}
      </p>
    )
  }
  // Both edges are cuts shared with the neighbouring scene, and the old time tells `onMove` which
  // cut is meant: in scenes 0–3, 3–7, 7–12, typing 8 as the end of the second calls `onMove(7,
  // 8)`. The start of the first scene and the end of the last are no cuts, so those fields are
  // disabled. The limits keep this scene at least `MIN_PART_GAP` long, but a typed time may lie
  // beyond the neighbour's other edge.
  const { start, end } = scene
  return (
    <div className="flex flex-wrap items-center gap-x-4 gap-y-2 text-sm">
      <strong className="font-medium">{t('sceneDetector.sceneN', { index: place + 1 })}</strong>
      <TimeField
        label={t('sceneDetector.timeFrom')}
        value={start}
        min={0}
        max={end - MIN_PART_GAP}
        disabled={disabled || place === 0}
        onCommit={(time) => onMove(start, time)}
      />
      <TimeField
        label={t('sceneDetector.timeTo')}
        value={end}
        min={start + MIN_PART_GAP}
        max={duration}
        disabled={disabled || place === last}
        onCommit={(time) => onMove(end, time)}
      />
      <span className="text-muted-foreground tabular-nums">
        {t('sceneDetector.sceneLength', { value: formatTimecode(end - start) })}
      </span>
    </div>
  )
}
