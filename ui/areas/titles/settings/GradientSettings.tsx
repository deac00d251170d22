/*
 * Draws the controls for a title with a gradient block: its colours, the height of the block, an
 * accent bar, a picture and the timing. No state is held here. What is shown comes from `config`,
 * and each control hands `onChange` just the fields it changes, which the caller merges into the
 * full config.
 */
import { useTranslation } from 'react-i18next'
import { SliderField } from '../../../kit/controls/SliderField'
import { CheckboxField } from '../panels/fields'
import { GRADIENT_COLORS, type GradientConfig } from '../templates/gradient/gradientConfig'
import {
  ColorsSection,
  PERCENT,
  PictureSection,
  type SettingsProps,
  SettingsSection,
  TimingSection,
} from './sections'

/**
 * Resetting the colours also empties `figure`, so the user's picture goes together with the
 * changed colours, while height, accent bar and timing stay. The height is a share of the frame:
 * the slider runs from 0.3 to 0.5 in steps of 0.05, so it offers 30, 35, 40, 45 and 50 per cent. A
 * picked picture is imported with 1024 pixels as the limit for its longer side.
 */
export function GradientSettings({ config, onChange }: SettingsProps<GradientConfig>) {
  const { t } = useTranslation()
  return (
    <>
      <ColorsSection
        colors={config.colors}
        labels={{
          text: t('autoThumbnail.colorGradientText'),
          accentBar: t('autoThumbnail.colorGradientAccentBar'),
          gradientTop: t('autoThumbnail.colorGradientTop'),
          gradientBottom: t('autoThumbnail.colorGradientBottom'),
        }}
        onChange={(colors) => onChange({ colors })}
        onReset={() => onChange({ colors: GRADIENT_COLORS, figure: '' })}
      />
      <SettingsSection title={t('autoThumbnail.sectionGradientLayout')}>
        <SliderField
          isRow
          label={t('autoThumbnail.fieldGradientHeight')}
          min={0.3}
          max={0.5}
          step={0.05}
          format={PERCENT}
          value={config.gradientHeightRatio}
          onChange={(gradientHeightRatio) => onChange({ gradientHeightRatio })}
        />
        <p className="text-muted-foreground text-xs">{t('autoThumbnail.gradientHeightHint')}</p>
        <CheckboxField
          label={t('autoThumbnail.fieldShowAccentBar')}
          value={config.showAccentBar}
          onChange={(showAccentBar) => onChange({ showAccentBar })}
        />
      </SettingsSection>
      <PictureSection
        picture={config.figure}
        most={1024}
        texts={{
          title: t('autoThumbnail.sectionGradientFigure'),
          hint: t('autoThumbnail.gradientFigureHint'),
          remove: t('autoThumbnail.resetGradientFigure'),
          own: t('autoThumbnail.gradientFigureCustom'),
          none: t('autoThumbnail.gradientFigureNone'),
        }}
        onChange={(figure) => onChange({ figure })}
      />
      <TimingSection config={config} onChange={onChange} />
    </>
  )
}
