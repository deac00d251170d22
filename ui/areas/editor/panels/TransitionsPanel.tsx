/*
 * Lets the user choose how the chosen clip appears and disappears. Two pickers get the same clip
 * and differ in the slot they work on: 'transition' for coming in, 'exit' for going out.
 */
import { useTranslation } from 'react-i18next'
import { AnimationSlotPicker } from '../inspector/AnimationSlotPicker'
import { useChosenClip } from '../inspector/useChosenClip'
import { EditorPanel, NothingChosen } from './EditorPanel'

/** How the selected clip comes and goes. */
export function TransitionsPanel() {
  const { t } = useTranslation()
  // A chosen clip of kind 'audio' is treated below like no choice at all and leads to the same
  // notice, as a sound has no picture to animate.
  const chosen = useChosenClip()
  return (
    <EditorPanel
      title={t('videoEditor.transitionSection.title')}
      subtitle={t('videoEditor.transitionSection.subtitle')}
    >
      {chosen && chosen.kind !== 'audio' ? (
        <>
          <AnimationSlotPicker
            clip={chosen.clip}
            slot="transition"
            heading={t('videoEditor.transitionSection.in')}
          />
          <AnimationSlotPicker
            clip={chosen.clip}
            slot="exit"
            heading={t('videoEditor.transitionSection.out')}
          />
          <p className="text-muted-foreground text-xs">{t('videoEditor.transitionSection.hint')}</p>
        </>
      ) : (
        <NothingChosen>{t('videoEditor.transitionSection.needSelection')}</NothingChosen>
      )}
    </EditorPanel>
  )
}
