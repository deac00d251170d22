/*
 * Shows a clip's speed as a slider from 0.25 to 4 and writes each move into the document at once.
 * The moves of one drag share a gesture name until the release ends it.
 */
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { SliderField } from '../../../kit/controls/SliderField'
import { useWork } from '../../../project/work'
import { changeSpeed } from '../document/filmRow'
import { editorWork } from '../work/editorWork'
import { InspectorSection } from './InspectorSection'

/**
 * Two decimals at all times, so steps of 0.05 line up: 1.5 reads as 1.50.
 */
const HUNDREDTHS = { minimumFractionDigits: 2, maximumFractionDigits: 2 }

/** A faster clip is shorter, and what follows stays behind it. */
export function SpeedSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  // Both `editLive` and `endGesture` must get this same name. The id in it keeps the gestures of
  // two clips apart.
  const gesture = `speed ${clip.id}`
  return (
    <InspectorSection title={t('videoEditor.inspector.speedSection')}>
      <SliderField
        isRow
        label={t('videoEditor.inspector.speed')}
        min={0.25}
        max={4}
        step={0.05}
        format={HUNDREDTHS}
        unit="×"
        value={clip.speed}
        onChange={(speed) => actions.editLive(gesture, changeSpeed, clip.id, speed)}
        onRelease={() => actions.endGesture(gesture)}
      />
    </InspectorSection>
  )
}
