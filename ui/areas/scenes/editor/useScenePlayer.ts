import { type SyntheticEvent, useEffect, useRef, useState } from 'react'
import {
  cutTimes,
  effectivePartEdits,
  type SceneSegment,
  sceneVideoSegments,
} from '../../../../common/sceneEdits'
import { mediaUrl } from '../../../kit/localFiles'
import { releaseFile, stopSound } from '../../../media/useLocalAudio'
import { useVideoProblem } from '../../../media/useVideoProblem'
import { onEachFrame, seekVideo } from '../../../timeline/player'
import type { SceneVideo } from '../sceneVideo'
import { leapFrom, segmentAt } from './preview'

/** In seconds. The preview never hits its last moment exactly. */
const STOP_MARGIN = 0.02
/** So close to its end, it begins anew. */
const RESTART_MARGIN = 0.05

export type ScenePlayer = ReturnType<typeof useScenePlayer>

/** Plays a video as its clips will be: what is kept, each part as fast and as loud as it is set. */
export function useScenePlayer(video: SceneVideo) {
  const videoRef = useRef<HTMLVideoElement>(null)
  const { problem, ...events } = useVideoProblem(video.path)
  const [loaded, setLoaded] = useState({ duration: 0, width: 0, height: 0 })
  const [playing, setPlaying] = useState(false)
  const [segmentIndex, setSegmentIndex] = useState(0)

  // The player also counts a sound that is longer than the picture.
  const duration = video.durationSecs ?? loaded.duration
  const segments: SceneSegment[] = duration > 0 ? sceneVideoSegments(video, duration) : []
  const shown = effectivePartEdits(video.edits, segments[segmentIndex] ?? null)

  useEffect(() => {
    const element = videoRef.current
    return () => {
      if (element) releaseFile(element)
    }
  }, [])

  useEffect(() => {
    if (!videoRef.current) return
    videoRef.current.volume = Math.min(1, shown.volume)
    videoRef.current.playbackRate = shown.speed
  }, [shown.volume, shown.speed])

  function follow() {
    const element = videoRef.current
    if (!element || segments.length === 0) return
    setSegmentIndex(segmentAt(segments, element.currentTime))
    const leap = element.paused ? null : leapFrom(segments, element.currentTime, STOP_MARGIN)
    if (leap?.isOver) element.pause()
    if (leap) element.currentTime = leap.to
  }

  // The element itself reports its time so rarely that dropped parts would flash up.
  useEffect(() => (videoRef.current ? onEachFrame(videoRef.current, follow) : undefined))

  function seek(time: number) {
    const element = videoRef.current
    if (!element) return
    seekVideo(element, time)
    // Without a picture to wait for, it keeps the time and says nothing.
    if (element.readyState === element.HAVE_NOTHING) element.dispatchEvent(new Event('seeking'))
  }

  function togglePlay() {
    const element = videoRef.current
    if (!element?.paused) return element?.pause()
    const leap = leapFrom(segments, element.currentTime, RESTART_MARGIN)
    if (leap) element.currentTime = leap.to
    element.play().catch(() => {}) // what is wrong with the file is told by its error
  }

  /** What the element that shows the video needs. */
  const media = {
    ref: videoRef,
    src: mediaUrl(video.path),
    onError: events.onError,
    onLoadedMetadata(event: SyntheticEvent<HTMLVideoElement>) {
      const { duration, videoWidth, videoHeight } = event.currentTarget
      setLoaded({
        duration: Number.isFinite(duration) ? duration : 0,
        width: videoWidth,
        height: videoHeight,
      })
      events.onLoadedMetadata(event)
    },
    onPlay() {
      stopSound()
      setPlaying(true)
    },
    onPause: () => setPlaying(false),
    onTimeUpdate: follow, // also while the window is hidden
    onClick: togglePlay,
  }

  return {
    media,
    videoRef,
    problem,
    duration,
    size: {
      width: video.width ?? loaded.width,
      height: video.height ?? loaded.height,
    },
    playing,
    cuts: cutTimes(video.cuts, duration),
    segments,
    segmentIndex,
    rangeStart: video.edits.trimStart ?? 0,
    rangeEnd: video.edits.trimEnd ?? duration,
    seek,
    togglePlay,
  }
}
