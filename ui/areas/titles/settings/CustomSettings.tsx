/*
 * Shows the settings of a title that is a single picture: the picture, its placement and its
 * timing. The placement sliders are built from a table, and a change is passed up as one field for
 * the parent to merge.
 */
import { useTranslation } from 'react-i18next'
import { SliderField } from '../../../kit/controls/SliderField'
import type { CustomImageConfig } from '../templates/custom/customConfig'
import {
  PERCENT,
  PictureSection,
  type SettingsProps,
  SettingsSection,
  TimingSection,
} from './sections'

/**
 * Number format options; the narrow form writes 45 as 45°.
 */
const DEGREES = { style: 'unit', unit: 'degree', unitDisplay: 'narrow' } as const

/**
 * Each row holds a config field, the end of its label's translation key, and the slider's props.
 * The literal types from "as const" let config[key] and the label key be checked. Opacity stops at
 * 0.1 and width at 0.05, so neither slider can bring the picture down to nothing.
 */
const SLIDERS = [
  ['widthRatio', 'fieldCustomSize', { min: 0.05, max: 1, step: 0.05, format: PERCENT }],
  ['xRatio', 'fieldCustomX', { min: 0, max: 1, step: 0.01, format: PERCENT }],
  ['yRatio', 'fieldCustomY', { min: 0, max: 1, step: 0.01, format: PERCENT }],
  ['rotationDeg', 'fieldCustomRotation', { min: -180, max: 180, step: 1, format: DEGREES }],
  ['opacity', 'fieldCustomOpacity', { min: 0.1, max: 1, step: 0.05, format: PERCENT }],
] as const

/**
 * A further numeric field needs only a row in SLIDERS, as its key serves for reading and for
 * writing.
 */
export function CustomSettings({ config, onChange }: SettingsProps<CustomImageConfig>) {
  const { t } = useTranslation()
  return (
    <>
      <PictureSection
        picture={config.image}
        most={1600}
        texts={{
          title: t('autoThumbnail.sectionCustomImage'),
          hint: t('autoThumbnail.customImageHint'),
          remove: t('autoThumbnail.resetCustomImage'),
          own: t('autoThumbnail.customImageCustom'),
          none: t('autoThumbnail.customImageNone'),
        }}
        onChange={(image) => onChange({ image })}
      />
      <SettingsSection title={t('autoThumbnail.sectionCustomTransform')}>
        {SLIDERS.map(([key, name, slider]) => (
          <SliderField
            isRow
            key={key}
            label={t(`autoThumbnail.${name}`)}
            {...slider}
            value={config[key]}
            onChange={(value) => onChange({ [key]: value })}
          />
        ))}
      </SettingsSection>
      <TimingSection config={config} onChange={onChange} />
    </>
  )
}
