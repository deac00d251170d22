import { memo, useEffect, useState } from 'react'
import type { TemplateId } from '../../../../common/titles'
import { freeformFrameAt } from '../design/layerMotion'
import { FreeformLayers } from '../templates/freeform/FreeformLayers'
import { getTemplate } from '../templates/templates'
import { isFreeform, type TitleConfig } from '../work/titleTemplates'
import { previewSecAt, previewTimelineAt, titleAt } from './previewTimeline'

interface TitlePictureProps {
  templateId: TemplateId
  config: TitleConfig
  /** It comes and goes as in the video; else all of it is there. */
  isPlaying?: boolean
  /** Shows what is there at this second of the video, where a template has its parts one after the other. */
  sec?: number
  width: number
  height: number
}

/** A title of any template. */
export function TitlePicture({
  isPlaying = false,
  sec,
  width,
  height,
  ...title
}: TitlePictureProps) {
  const timeMs = useClock(isPlaying)
  const { config } = title
  if (isPlaying && isFreeform(config)) {
    const now = previewSecAt(timeMs, config)
    return (
      <FreeformLayers
        config={config}
        width={width}
        height={height}
        frameOf={(layer) => freeformFrameAt(config, layer, now)}
      />
    )
  }
  const { boxProgress, sloganOpacity, overlayOpacity } =
    sec === undefined ? previewTimelineAt(timeMs, title.config) : titleAt(sec, title.config)
  const parts = [
    { state: 'band', opacity: overlayOpacity },
    { state: 'boxFull', opacity: boxProgress === null ? 0 : overlayOpacity },
    { state: 'slogan', opacity: sloganOpacity },
  ]
  return (
    // Its texts stand in the fields beside it.
    <div aria-hidden className="relative" style={{ width, height }}>
      {parts.map(({ state, opacity }) => (
        <div key={state} className="absolute inset-0" style={{ opacity }}>
          {opacity > 0 && (
            <Part
              {...title}
              state={state}
              width={width}
              height={height}
              torn={state === 'boxFull' ? (boxProgress ?? 0) : 0}
            />
          )}
        </div>
      ))}
    </div>
  )
}

interface PartProps extends Omit<TitlePictureProps, 'isPlaying' | 'sec'> {
  state: string
  torn: number
}

/** It measures its texts whenever it is drawn, so that is done only where something has changed. */
const Part = memo(function Part({ templateId, torn, ...props }: PartProps) {
  const { Art } = getTemplate(templateId)
  return <Art {...props} boxWipeProgress={torn} />
})

/** Milliseconds since it was started; 0 while it stands. */
function useClock(isRunning: boolean) {
  const [timeMs, setTimeMs] = useState(0)
  useEffect(() => {
    if (!isRunning) return setTimeMs(0)
    const start = performance.now()
    let frame = requestAnimationFrame(function tick(now) {
      setTimeMs(Math.max(0, now - start))
      frame = requestAnimationFrame(tick)
    })
    return () => cancelAnimationFrame(frame)
  }, [isRunning])
  return timeMs
}
