import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import type { SttLanguage } from '../../../../common/speech'
import { Chips } from './Chips'

export const REF_LANGUAGE_KEYS = {
  vi: 'voice.clone.refLanguageVi',
  en: 'voice.clone.refLanguageEn',
} as const

const LANGUAGES: SttLanguage[] = ['vi', 'en']

interface RefLanguagePickerProps {
  language: SttLanguage
  disabled: boolean
  onChange(language: SttLanguage): void
}

export function RefLanguagePicker({ language, disabled, onChange }: RefLanguagePickerProps) {
  const { t } = useTranslation()
  const id = useId()
  return (
    <div className="flex flex-wrap items-center justify-between gap-2">
      <span id={id} className="font-medium text-sm">
        {t('voice.clone.refLanguage')}
      </span>
      <Chips
        aria-labelledby={id}
        value={language}
        options={LANGUAGES.map((value) => ({ value, label: t(REF_LANGUAGE_KEYS[value]) }))}
        disabled={disabled}
        onSelect={onChange}
      />
    </div>
  )
}
