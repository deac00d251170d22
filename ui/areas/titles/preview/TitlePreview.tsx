import { arrangeTitle } from '../design/arrangeTitle'
import { FAINT, hasCustomText, withFaintSamples } from '../design/layerTexts'
import { hasOwnTitle, withFixedSamples } from '../work/fixedTexts'
import { finishedTitle } from '../work/titleBatch'
import { isFreeform, type Title } from '../work/titleTemplates'
import { TitlePicture } from './TitlePicture'

interface TitlePreviewProps {
  /** With what the video says. */
  title: Title
  /** Shows faintly what the user can write, as long as they have written nothing. */
  withSamples: boolean
  isPlaying?: boolean
  sec?: number
  width: number
  height: number
}

/** A title as it will be in its video. */
export function TitlePreview({ title, withSamples, ...picture }: TitlePreviewProps) {
  const { templateId, config } = title
  const isFree = isFreeform(config)
  const isWritten = isFree ? hasCustomText(config) : hasOwnTitle(templateId, config)
  if (isWritten || !withSamples) return <TitlePicture {...finishedTitle(title)} {...picture} />
  if (isFree) {
    const sample = arrangeTitle(withFaintSamples(config))
    return <TitlePicture templateId={templateId} config={sample} {...picture} />
  }
  return (
    <div style={{ opacity: FAINT }}>
      <TitlePicture
        templateId={templateId}
        config={withFixedSamples(templateId, config)}
        {...picture}
      />
    </div>
  )
}
