import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { AppMachineContext } from '../../../app/appMachine'
import { LanguageChoice, ThemeChoice } from '../../../kit/controls/ChoiceCard'
import { SettingsCard } from './SettingsCard'

export function DisplayCard() {
  const { t } = useTranslation()
  const app = AppMachineContext.useActorRef()
  const language = AppMachineContext.useSelector(({ context }) => context.selectedLanguage)
  const themeId = useId()
  const languageId = useId()
  return (
    <SettingsCard title={t('settings.display')} description={t('settings.displayDesc')}>
      <h3 id={themeId} className="font-medium text-sm">
        {t('settings.theme')}
      </h3>
      <ThemeChoice aria-labelledby={themeId} />
      <h3 id={languageId} className="mt-2 font-medium text-sm">
        {t('settings.language')}
      </h3>
      <LanguageChoice
        selected={language}
        onSelect={(chosen) => app.send({ type: 'SELECT_LANGUAGE', language: chosen })}
        aria-labelledby={languageId}
      />
    </SettingsCard>
  )
}
