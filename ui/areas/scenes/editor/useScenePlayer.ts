import { useEffect, useState } from 'react'
import {
  cutTimes,
  effectivePartEdits,
  type SceneSegment,
  sceneVideoSegments,
} from '../../../../common/scenes/edits'
import { onEachFrame, seekVideo, timeOf } from '../../../timeline/player'
import { useVideoPlayer } from '../../../timeline/useVideoPlayer'
import type { SceneVideo } from '../work/sceneVideo'
import { leapFrom, segmentAt } from './preview'

/** In seconds. The preview never hits its last moment exactly. */
const STOP_MARGIN = 0.02
/** So close to its end, it begins anew. */
const RESTART_MARGIN = 0.05

export type ScenePlayer = ReturnType<typeof useScenePlayer>

/** Plays a video as its clips will be: what is kept, each part as fast and as loud as it is set. */
export function useScenePlayer(video: SceneVideo) {
  const player = useVideoPlayer(video.path)
  const { videoRef, loaded } = player
  const [segmentIndex, setSegmentIndex] = useState(0)

  // The player also counts a sound that is longer than the picture.
  const duration = video.durationSecs ?? loaded.duration
  const segments: SceneSegment[] = duration > 0 ? sceneVideoSegments(video, duration) : []
  const shown = effectivePartEdits(video.edits, segments[segmentIndex] ?? null)

  useEffect(() => {
    if (!videoRef.current) return
    videoRef.current.volume = Math.min(1, shown.volume)
    videoRef.current.playbackRate = shown.speed
  }, [videoRef, shown.volume, shown.speed])

  function follow() {
    const element = videoRef.current
    if (!element || segments.length === 0) return
    setSegmentIndex(segmentAt(segments, timeOf(element)))
    const leap = element.paused ? null : leapFrom(segments, timeOf(element), STOP_MARGIN)
    if (leap?.isOver) element.pause()
    if (leap) seekVideo(element, leap.to)
  }

  // The element itself reports its time so rarely that dropped parts would flash up.
  useEffect(() => (videoRef.current ? onEachFrame(videoRef.current, follow) : undefined))

  function togglePlay() {
    const element = videoRef.current
    if (!element?.paused) return element?.pause()
    const leap = leapFrom(segments, timeOf(element), RESTART_MARGIN)
    if (leap) seekVideo(element, leap.to)
    element.play().catch(() => {}) // what is wrong with the file is told by its error
  }

  return {
    ...player,
    media: {
      ...player.media,
      onTimeUpdate: follow, // also while the window is hidden
      onClick: togglePlay,
    },
    duration,
    size: {
      width: video.width ?? loaded.width,
      height: video.height ?? loaded.height,
    },
    cuts: cutTimes(video.cuts, duration),
    segments,
    segmentIndex,
    rangeStart: video.edits.trimStart ?? 0,
    rangeEnd: video.edits.trimEnd ?? duration,
    togglePlay,
  }
}
