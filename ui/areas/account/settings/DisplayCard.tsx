/*
 * Lets the user choose the theme and the language. Each choice is named for screen readers by the
 * heading above it, through a generated id. Picking a language calls switchLanguage, and
 * useTranslation renders the card again in the new language with the new selection.
 */
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { type Language, switchLanguage } from '../../../i18n/i18n'
import { Section } from '../../../kit/content/Section'
import { LanguageChoice, ThemeChoice } from '../../../kit/controls/ChoiceCard'

export function DisplayCard() {
  // The cast on i18n.language below is for the compiler alone: nothing checks at run time that the
  // value is a Language.
  const { t, i18n } = useTranslation()
  const themeId = useId()
  const languageId = useId()
  return (
    <Section title={t('settings.display')} description={t('settings.displayDesc')}>
      <div className="grid gap-2">
        <h3 id={themeId} className="font-medium text-sm">
          {t('settings.theme')}
        </h3>
        <ThemeChoice aria-labelledby={themeId} />
      </div>
      <div className="grid gap-2">
        <h3 id={languageId} className="font-medium text-sm">
          {t('settings.language')}
        </h3>
        <LanguageChoice
          selected={i18n.language as Language}
          onSelect={switchLanguage}
          aria-labelledby={languageId}
        />
      </div>
    </Section>
  )
}
