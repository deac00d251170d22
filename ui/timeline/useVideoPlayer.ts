import { type SyntheticEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { releaseFile, stopSound } from '../media/useLocalAudio'
import { useWatchableVideo } from '../media/useWatchableVideo'
import { loadVideo, seekVideo } from './player'

/** A local video that is edited. `media` is for the element that shows it. */
export function useVideoPlayer(path: string) {
  const videoRef = useRef<HTMLVideoElement>(null)
  const { problem, media } = useWatchableVideo(path)
  const { src, ...events } = media
  const [loaded, setLoaded] = useState({ duration: 0, width: 0, height: 0 })
  const [playing, setPlaying] = useState(false)

  useLayoutEffect(() => {
    if (videoRef.current && src) loadVideo(videoRef.current, src)
  }, [src])
  useEffect(() => {
    const element = videoRef.current
    return () => {
      if (element) releaseFile(element)
    }
  }, [])

  return {
    videoRef,
    problem,
    /** What the element says of the file; 0 until it does. */
    loaded,
    playing,
    seek(time: number) {
      if (videoRef.current) seekVideo(videoRef.current, time)
    },
    media: {
      ref: videoRef,
      playsInline: true,
      preload: 'metadata',
      onError: events.onError,
      onLoadedMetadata(event: SyntheticEvent<HTMLVideoElement>) {
        const { duration, currentTime, videoWidth, videoHeight } = event.currentTarget
        setLoaded({
          // It stands where the film begins on its own clock.
          duration: Number.isFinite(duration) ? duration - currentTime : 0,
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
    },
  } as const
}
