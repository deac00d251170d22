/*
 * Puts an effect on the selected clip and sets its strength. EffectsPanel lets only video and
 * image clips through to EffectFields, and shows a hint otherwise. The grid and the slider both
 * write the clip's fx and are drawn from it again.
 */
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { EFFECT_KINDS, type EffectKind, firstIntensity } from '../../../../common/editor/looks'
import { ChoiceGrid } from '../../../kit/controls/ChoiceGrid'
import { useWork } from '../../../project/work'
import { changeClip } from '../document/editorDocument'
import { ClipSlider } from '../inspector/ClipSlider'
import { useChosenClip } from '../inspector/useChosenClip'
import { editorWork } from '../work/editorWork'
import { EditorPanel, NothingChosen } from './EditorPanel'

/** Changes the look of the selected clip. */
export function EffectsPanel() {
  const { t } = useTranslation()
  const chosen = useChosenClip()
  const hasPicture = chosen?.kind === 'video' || chosen?.kind === 'image'
  return (
    <EditorPanel
      title={t('videoEditor.effectsSection.title')}
      subtitle={t('videoEditor.effectsSection.subtitle')}
    >
      {hasPicture ? (
        <EffectFields clip={chosen.clip} />
      ) : (
        <NothingChosen>{t('videoEditor.effectsSection.needSelection')}</NothingChosen>
      )}
    </EditorPanel>
  )
}

/**
 * A clip has one effect at a time, so a choice replaces the whole fx. If an effect starts at 0.5
 * and the user has set 0.8, the next effect gets 0.8; left at 0.5, the next one gets its own first
 * value. A strength moved back to exactly 0.5 counts as not set.
 */
function EffectFields({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const { id, fx } = clip
  // What the user has set goes for the next effect too.
  const intensityOf = (kind: EffectKind) =>
    fx && fx.intensity !== firstIntensity(fx.kind) ? fx.intensity : firstIntensity(kind)
  // Where the grid hands over no kind, fx is emptied and the slider goes with it.
  return (
    <>
      <ChoiceGrid
        label={t('videoEditor.effectsSection.title')}
        kinds={EFFECT_KINDS}
        value={fx?.kind}
        textOf={(kind) => t(`videoEditor.effectsSection.${kind}`)}
        onSelect={(kind) =>
          actions.edit(changeClip, id, (own) => ({
            ...own,
            fx: kind && { kind, intensity: intensityOf(kind) },
          }))
        }
      />
      {fx && (
        <ClipSlider
          clip={clip}
          label={t('videoEditor.effectsSection.strength')}
          min={0}
          max={1}
          step={0.01}
          format={{ style: 'percent' }}
          value={fx.intensity}
          change={(own, value) => ({ ...own, fx: { ...fx, intensity: value } })}
        />
      )}
    </>
  )
}
