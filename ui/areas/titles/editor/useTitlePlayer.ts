import { useEffect, useEffectEvent } from 'react'
import {
  type FreeformConfig,
  freeformSnapshotSec,
  layerTiming,
  parseLayerTexts,
} from '../../../../common/titles/freeformConfig'
import { seekVideo, timeOf } from '../../../timeline/player'
import { useVideoPlayer } from '../../../timeline/useVideoPlayer'
import type { TitleVideo } from '../work/titleVideo'

/** In seconds. So close to its end, a video begins anew. */
const END_MARGIN = 0.05

export type TitlePlayer = ReturnType<typeof useTitlePlayer>

/** Plays a video, and leads it to where the layer with this id is seen. */
export function useTitlePlayer(video: TitleVideo, design: FreeformConfig, layerId?: string) {
  const player = useVideoPlayer(video.path)
  const { videoRef, seek } = player
  const duration = video.durationSec || player.loaded.duration

  const showTitle = useEffectEvent(() =>
    seek(Math.min(freeformSnapshotSec(design), Math.max(0, duration - END_MARGIN))),
  )
  useEffect(() => showTitle(), [])

  const showLayer = useEffectEvent((id: string) => {
    const element = videoRef.current
    const layer = design.layers.find((one) => one.id === id)
    if (!element?.paused || !layer) return
    const { from, to } = layerTiming(design, layer)
    const now = timeOf(element)
    if (now < from || now >= to) seek(from + Math.min(0.6, (to - from) / 2))
  })
  const isWritten = Boolean(layerId && parseLayerTexts(design.texts).get(layerId)?.trim())
  // biome-ignore lint/correctness/useExhaustiveDependencies: with its first letter, a text may get another time
  useEffect(() => {
    if (layerId) showLayer(layerId)
  }, [layerId, isWritten])

  return {
    ...player,
    duration,
    togglePlay() {
      const element = videoRef.current
      if (!element?.paused) return element?.pause()
      if (timeOf(element) >= duration - END_MARGIN) seekVideo(element, 0)
      element.play().catch(() => {}) // what is wrong with the file is told by its error
    },
  }
}
