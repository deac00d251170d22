/*
 * Shows two pickers for the same clip, one for the slot "transition" as it comes and one for
 * "exit" as it goes, and leaves the edits to AnimationSlotPicker.
 */
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { AnimationSlotPicker } from './AnimationSlotPicker'
import { InspectorSection } from './InspectorSection'

interface OverlayAnimationSectionProps {
  clip: EditorClip
  /**
   * Chooses the wording only; the slots are the same for both values.
   */
  texts: 'textAnim' | 'shapeAnim'
}

/** How a text or a shape comes and goes. */
export function OverlayAnimationSection({ clip, texts }: OverlayAnimationSectionProps) {
  const { t } = useTranslation()
  return (
    <InspectorSection title={t(`videoEditor.${texts}.title`)} hint={t(`videoEditor.${texts}.hint`)}>
      <AnimationSlotPicker clip={clip} slot="transition" heading={t(`videoEditor.${texts}.in`)} />
      <AnimationSlotPicker clip={clip} slot="exit" heading={t(`videoEditor.${texts}.out`)} />
    </InspectorSection>
  )
}
