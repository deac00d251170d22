/*
 * Lets the user set the language of the recording, with the choice kept in the voice flow and not
 * here. No clear handler is passed, so a press on the chosen language changes nothing.
 */
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import type { SttLanguage } from '../../../../common/speech'
import { useVoiceFlow } from '../work/voiceFlow'
import { Chips } from './Chips'

/**
 * Shared with the analysis status, so both name a language alike.
 */
export const REF_LANGUAGE_KEYS = {
  vi: 'voice.clone.refLanguageVi',
  en: 'voice.clone.refLanguageEn',
} as const

/**
 * Sets the order of the chips.
 */
const LANGUAGES: SttLanguage[] = ['vi', 'en']

/** What is spoken in the recording. */
export function RefLanguagePicker() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const id = useId()
  return (
    <div className="flex flex-wrap items-center justify-between gap-2">
      <span id={id} className="font-medium text-sm">
        {t('voice.clone.refLanguage')}
      </span>
      <Chips
        aria-labelledby={id}
        value={state.refLanguage}
        options={LANGUAGES.map((value) => ({ value, label: t(REF_LANGUAGE_KEYS[value]) }))}
        disabled={state.isLocked}
        onSelect={actions.handleRefLanguageChange}
      />
    </div>
  )
}
