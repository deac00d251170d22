/*
 * Two sliders set for how many seconds a clip fades in and out, each from 0 to the length of the
 * clip.
 */
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { ClipSlider } from './ClipSlider'
import { InspectorSection } from './InspectorSection'

const TENTHS = { minimumFractionDigits: 1, maximumFractionDigits: 1 }

/** A clip comes out of the dark and of silence, and goes back there. */
export function FadeSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { durationSec, fadeInSec, fadeOutSec } = clip
  // The range follows the length of the clip, and Math.min keeps the shown value inside it. With a
  // durationSec of 2 and a fadeInSec of 3 the slider stands at 2, while the clip keeps its 3 until
  // the slider is moved.
  const slider = { clip, min: 0, max: durationSec, step: 0.05, format: TENTHS, unit: 's' }
  return (
    <InspectorSection title={t('videoEditor.inspector.fadeSection')}>
      <ClipSlider
        {...slider}
        label={t('videoEditor.inspector.fadeIn')}
        value={Math.min(fadeInSec, durationSec)}
        change={(own, sec) => ({ ...own, fadeInSec: sec })}
      />
      <ClipSlider
        {...slider}
        label={t('videoEditor.inspector.fadeOut')}
        value={Math.min(fadeOutSec, durationSec)}
        change={(own, sec) => ({ ...own, fadeOutSec: sec })}
      />
    </InspectorSection>
  )
}
