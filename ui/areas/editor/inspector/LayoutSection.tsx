/*
 * Edits the transform of a clip: the fit mode with two presets, and position, scale, rotation and
 * opacity with sliders made from one table. Presets and reset go through `place`, which merges a
 * part into the transform as a single edit. The sliders write one field each through ClipSlider,
 * so a whole drag is one step back. Texts and shapes get no choice of fit.
 */
import { useTranslation } from 'react-i18next'
import {
  type ClipTransform,
  DEFAULT_CLIP_TRANSFORM,
  DESIGN_CANVAS,
  type EditorClip,
} from '../../../../common/editor'
import { PresetToggleGroup } from '../../../kit/controls/PresetToggleGroup'
import { useWork } from '../../../project/work'
import { changeClip } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import { ClipSlider } from './ClipSlider'
import { InspectorSection } from './InspectorSection'

/**
 * Half the design canvas in each direction: a width of 1000 would let x go from -500 to 500.
 */
const [FAR_X, FAR_Y] = [DESIGN_CANVAS.width / 2, DESIGN_CANVAS.height / 2]
const WHOLE = { maximumFractionDigits: 0 }
const PERCENT = { style: 'percent' } as const

/**
 * The keys are fields of the transform and their order is that on the screen. The label key is
 * held apart because x and y are called otherwise in the texts.
 */
const SLIDERS = {
  x: { labelKey: 'horizontal', min: -FAR_X, max: FAR_X, step: 1, format: WHOLE },
  y: { labelKey: 'vertical', min: -FAR_Y, max: FAR_Y, step: 1, format: WHOLE },
  scale: { labelKey: 'scale', min: 0.1, max: 3, step: 0.01, format: PERCENT },
  rotation: { labelKey: 'rotation', min: -180, max: 180, step: 1, format: WHOLE, unit: '°' },
  opacity: { labelKey: 'opacity', min: 0, max: 1, step: 0.01, format: PERCENT },
} as const

/**
 * Looks only at the fields that the default has. Reset merges those same fields, so after it this
 * is true and the button has nothing left to do.
 */
const isDefault = (transform: ClipTransform) =>
  Object.entries(DEFAULT_CLIP_TRANSFORM).every(
    ([field, value]) => transform[field as keyof ClipTransform] === value,
  )

/** Where a clip is in the picture, and how large. */
export function LayoutSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const { transform } = clip
  // Spreads the clip's own transform first, so a change of fitMode alone leaves position, scale
  // and the rest as they are.
  const place = (change: Partial<ClipTransform>) =>
    actions.edit(changeClip, clip.id, (own) => ({
      ...own,
      transform: { ...own.transform, ...change },
    }))
  return (
    <InspectorSection
      title={t('videoEditor.inspector.layout')}
      onReset={isDefault(transform) ? null : () => place(DEFAULT_CLIP_TRANSFORM)}
    >
      {!clip.text && !clip.shape && (
        <PresetToggleGroup
          aria-label={t('videoEditor.inspector.fit')}
          value={transform.fitMode}
          presets={[
            { value: 'contain', label: t('videoEditor.inspector.fitContain') },
            { value: 'cover', label: t('videoEditor.inspector.fitCover') },
          ]}
          onSelect={(fitMode) => place({ fitMode })}
        />
      )}
      {(Object.keys(SLIDERS) as (keyof typeof SLIDERS)[]).map((field) => {
        // Takes the label key out, so that only props of the slider are spread below.
        const { labelKey, ...slider } = SLIDERS[field]
        return (
          <ClipSlider
            key={field}
            clip={clip}
            label={t(`videoEditor.inspector.${labelKey}`)}
            {...slider}
            value={transform[field]}
            change={(own, value) => ({ ...own, transform: { ...own.transform, [field]: value } })}
          />
        )
      })}
    </InspectorSection>
  )
}
