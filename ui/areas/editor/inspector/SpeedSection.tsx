import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { withSpeed } from '../document/cutClips'
import { ClipSlider } from './ClipSlider'
import { InspectorSection } from './InspectorSection'

const HUNDREDTHS = { minimumFractionDigits: 2, maximumFractionDigits: 2 }

/** A faster clip is shorter. */
export function SpeedSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  return (
    <InspectorSection title={t('videoEditor.inspector.speedSection')}>
      <ClipSlider
        clip={clip}
        label={t('videoEditor.inspector.speed')}
        min={0.25}
        max={4}
        step={0.05}
        format={HUNDREDTHS}
        unit="×"
        value={clip.speed}
        change={withSpeed}
      />
    </InspectorSection>
  )
}
