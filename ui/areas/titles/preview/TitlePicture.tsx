import type { TemplateId } from '../../../../common/titles'
import { getTemplate } from '../templates/templates'
import type { TitleConfig } from '../work/titleTemplates'
import { previewTimelineAt } from './previewTimeline'

interface TitlePictureProps {
  templateId: TemplateId
  config: TitleConfig
  /** Of its preview; at first, all of it is there. */
  timeMs?: number
  width: number
  height: number
}

/** A title of any template at one moment. */
export function TitlePicture({ templateId, config, timeMs = 0, ...size }: TitlePictureProps) {
  const { Art } = getTemplate(templateId)
  const { boxProgress, sloganOpacity, overlayOpacity } = previewTimelineAt(timeMs, config)
  const parts = [
    { state: 'band', opacity: overlayOpacity },
    { state: 'boxFull', opacity: boxProgress === null ? 0 : overlayOpacity },
    { state: 'slogan', opacity: sloganOpacity },
  ]
  return (
    <div className="relative" style={size}>
      {parts.map(
        ({ state, opacity }) =>
          opacity > 0 && (
            <div key={state} className="absolute inset-0" style={{ opacity }}>
              <Art {...{ state, config, ...size }} boxWipeProgress={boxProgress ?? 0} />
            </div>
          ),
      )}
    </div>
  )
}
