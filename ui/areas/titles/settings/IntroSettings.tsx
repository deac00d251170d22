/*
 * Draws the controls for an intro title: three colours, the opacity of the scrim, a divider and
 * the timing. Each control reports only its own fields through `onChange`, and the next `config`
 * brings the result back.
 */
import { useTranslation } from 'react-i18next'
import { SliderField } from '../../../kit/controls/SliderField'
import { CheckboxField } from '../panels/fields'
import { INTRO_LOOK, type IntroConfig } from '../templates/intro/introConfig'
import {
  ColorsSection,
  PERCENT,
  type SettingsProps,
  SettingsSection,
  TimingSection,
} from './sections'

/**
 * The reset passes `INTRO_LOOK` itself as the changes, not wrapped in `colors` as a change of
 * colour is, so it replaces whichever fields that constant holds. The slider ends at 0.3, so the
 * scrim can't be turned off from here.
 */
export function IntroSettings({ config, onChange }: SettingsProps<IntroConfig>) {
  const { t } = useTranslation()
  return (
    <>
      <ColorsSection
        colors={config.colors}
        labels={{
          title: t('autoThumbnail.colorIntroTitle'),
          subtitle: t('autoThumbnail.colorIntroSubtitle'),
          scrim: t('autoThumbnail.colorIntroScrim'),
        }}
        onChange={(colors) => onChange({ colors })}
        onReset={() => onChange(INTRO_LOOK)}
      />
      <SettingsSection title={t('autoThumbnail.sectionIntroAppearance')}>
        <SliderField
          isRow
          label={t('autoThumbnail.fieldIntroScrim')}
          min={0.3}
          max={1}
          step={0.05}
          format={PERCENT}
          value={config.scrimOpacity}
          onChange={(scrimOpacity) => onChange({ scrimOpacity })}
        />
        <p className="text-muted-foreground text-xs">{t('autoThumbnail.introScrimHint')}</p>
        <CheckboxField
          label={t('autoThumbnail.fieldIntroDivider')}
          value={config.showDivider}
          onChange={(showDivider) => onChange({ showDivider })}
        />
      </SettingsSection>
      <TimingSection config={config} onChange={onChange} />
    </>
  )
}
