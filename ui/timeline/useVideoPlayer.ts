import { useQuery } from '@tanstack/react-query'
import { type SyntheticEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { invokeProbeMedia } from '../client/ipcClient'
import { freshQueryOptions } from '../client/queryClient'
import { releaseFile, stopSound } from '../media/useLocalAudio'
import { useWatchableVideo } from '../media/useWatchableVideo'
import { countFrom, seekVideo, timeOf } from './player'

/** A local video that is edited. `media` is for the element that shows it. */
export function useVideoPlayer(path: string) {
  const videoRef = useRef<HTMLVideoElement>(null)
  const { problem, isCopy, media } = useWatchableVideo(path)
  const { src, ...events } = media
  const [loaded, setLoaded] = useState({ duration: 0, width: 0, height: 0 })
  const [playing, setPlaying] = useState(false)
  const { data: start = 0 } = useQuery({
    queryKey: ['video-start', path],
    queryFn: async () => (await invokeProbeMedia(path)).start_secs ?? 0,
    ...freshQueryOptions,
  })

  useLayoutEffect(() => {
    const element = videoRef.current
    if (!element || !src) return
    const time = timeOf(element)
    element.src = src // begins anew
    seekVideo(element, time)
  }, [src])
  useEffect(() => {
    if (videoRef.current) countFrom(videoRef.current, isCopy ? 0 : start)
  }, [start, isCopy])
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
      const element = videoRef.current
      if (!element) return
      seekVideo(element, time)
      // Without a picture to wait for, it keeps the time and says nothing.
      if (element.readyState === element.HAVE_NOTHING) element.dispatchEvent(new Event('seeking'))
    },
    media: {
      ref: videoRef,
      playsInline: true,
      preload: 'metadata',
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
    },
  } as const
}
