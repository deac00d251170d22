import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { AboutCard } from './AboutCard'
import { AccountCard } from './AccountCard'
import { CreditsCard } from './CreditsCard'
import { DisplayCard } from './DisplayCard'
import { QuitCard } from './QuitCard'

/** What belongs to the user and the application rather than to a project. */
export function SettingsScreen() {
  const { t } = useTranslation()
  return (
    <HeaderContent title={t('settings.title')} description={t('settings.subtitle')} narrow>
      <div className="grid gap-4">
        <AccountCard />
        <DisplayCard />
        <AboutCard />
        <CreditsCard />
        <QuitCard />
      </div>
    </HeaderContent>
  )
}
