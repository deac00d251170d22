/*
 * Lets the user set the seconds of each section with a stepper of its own and shows their total as
 * the example. It keeps no state: the values come from the owner, and each change goes back there.
 */
import { useTranslation } from 'react-i18next'
import { SECTION_SECONDS, type SectionDurations } from '../../../../common/videos'
import { NumberStepper } from '../../../kit/controls/NumberStepper'
import { SettingField } from '../../../kit/controls/SettingField'
import { GENERATOR_SECTIONS } from './sections'

interface SectionSecondsFieldProps {
  value: SectionDurations
  /**
   * Receives a complete new object, with the two other sections carried over. From open 3, body 4
   * and end 2, a body of 4.6 gives 3, 5 and 2, and the total then reads 10.
   */
  onChange(value: SectionDurations): void
}

/** How long each section of a video without voice-over lasts. */
export function SectionSecondsField({ value, onChange }: SectionSecondsFieldProps) {
  const { t } = useTranslation()
  return (
    <SettingField
      label={t('workflow.sectionSecondsTitle')}
      hint={t('workflow.sectionSecondsHint')}
      example={t('workflow.sectionSecondsTotal', { total: value.open + value.body + value.end })}
    >
      <div className="grid grid-cols-3 gap-2">
        {GENERATOR_SECTIONS.map(({ key }) => (
          <div key={key} className="grid gap-1">
            <span className="text-muted-foreground text-xs">{t(`sections.${key}.label`)}</span>
            <NumberStepper
              className="w-full"
              aria-label={t(`sections.${key}.label`)}
              {...SECTION_SECONDS}
              value={value[key]}
              onChange={(seconds) => onChange({ ...value, [key]: Math.round(seconds) })}
            />
          </div>
        ))}
      </div>
    </SettingField>
  )
}
