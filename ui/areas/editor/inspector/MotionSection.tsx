/*
 * Lets the user choose how a picture moves and, once a motion is set, how strongly. A choice
 * stores the kind and the intensity together in one edit. If the grid gives no kind, the motion is
 * cleared and the slider goes away with it.
 */
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { MOTION_KINDS } from '../../../../common/editor/motions'
import { ChoiceGrid } from '../../../kit/controls/ChoiceGrid'
import { useWork } from '../../../project/work'
import { changeClip } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import { ClipSlider } from './ClipSlider'
import { InspectorSection } from './InspectorSection'

const USUAL_INTENSITY = 0.5

/** How a picture moves while it is seen. */
export function MotionSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const { id, motion } = clip
  // Carries the strength over to another kind: at 0.8, the next kind is stored with 0.8 as well.
  // Clearing the motion drops it, so the choice after that starts at 0.5.
  const intensity = motion?.intensity ?? USUAL_INTENSITY
  return (
    <InspectorSection title={t('videoEditor.motionSection.title')}>
      <ChoiceGrid
        label={t('videoEditor.motionSection.title')}
        kinds={MOTION_KINDS}
        value={motion?.kind}
        textOf={(kind) => t(`videoEditor.motionSection.${kind}`)}
        onSelect={(kind) =>
          actions.edit(changeClip, id, (own) => ({ ...own, motion: kind && { kind, intensity } }))
        }
      />
      {motion && (
        <ClipSlider
          clip={clip}
          label={t('videoEditor.motionSection.intensity')}
          min={0}
          max={1}
          step={0.01}
          format={{ style: 'percent' }}
          value={intensity}
          change={(own, value) => ({ ...own, motion: { ...motion, intensity: value } })}
        />
      )}
    </InspectorSection>
  )
}
