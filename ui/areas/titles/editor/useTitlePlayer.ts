import { useEffect, useEffectEvent } from 'react'
import {
  type FreeformConfig,
  freeformSnapshotSec,
  layerTiming,
} from '../../../../common/titles/freeformConfig'
import { timeOf } from '../../../timeline/player'
import { useVideoPlayer } from '../../../timeline/useVideoPlayer'
import type { TextClip } from '../clips/textClip'
import type { TitleVideo } from '../titleVideo'

/** In seconds. So close to its end, a video begins anew. */
const END_MARGIN = 0.05

export type TitlePlayer = ReturnType<typeof useTitlePlayer>

/** Plays a video, and leads it to where the selected layer or text in time is seen. */
export function useTitlePlayer(
  video: TitleVideo,
  design: FreeformConfig,
  selected?: string | TextClip,
) {
  const player = useVideoPlayer(video.path)
  const { videoRef, seek } = player
  const duration = video.durationSec || player.loaded.duration

  const showTitle = useEffectEvent(() =>
    seek(Math.min(freeformSnapshotSec(design), Math.max(0, duration - END_MARGIN))),
  )
  useEffect(() => showTitle(), [])

  const showSelected = useEffectEvent(() => {
    const element = videoRef.current
    const times = selected && timesOf(design, selected)
    if (!element?.paused || !times) return
    const { from, to, lead } = times
    const now = timeOf(element)
    if (now < from || now >= to) seek(from + Math.min(lead, (to - from) / 2))
  })
  const selectedId = typeof selected === 'object' ? selected.id : selected
  useEffect(() => {
    if (selectedId) showSelected()
  }, [selectedId])

  return {
    ...player,
    duration,
    togglePlay() {
      const element = videoRef.current
      if (!element?.paused) return element?.pause()
      if (timeOf(element) >= duration - END_MARGIN) element.currentTime = 0
      element.play().catch(() => {}) // what is wrong with the file is told by its error
    },
  }
}

/** When something is seen, and how long it takes to appear, in seconds. */
function timesOf(design: FreeformConfig, selected: string | TextClip) {
  if (typeof selected === 'object')
    return { from: selected.startSec, to: selected.endSec, lead: 0.05 }
  const layer = design.layers.find(({ id }) => id === selected)
  return layer && { ...layerTiming(design, layer), lead: 0.6 }
}
