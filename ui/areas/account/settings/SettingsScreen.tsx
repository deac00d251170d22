/*
 * Arranges the settings cards in two columns under a common header. The cards take no props: each
 * gets its own data from hooks, so one can be moved or removed without touching the others.
 */
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { SectionPair } from '../../../kit/content/Section'
import { AboutCard } from './AboutCard'
import { AccountCard } from './AccountCard'
import { CreditsCard } from './CreditsCard'
import { DisplayCard } from './DisplayCard'
import { QuitCard } from './QuitCard'

/**
 * With content-start the cards keep their own height at the top of the column, instead of
 * stretching when the other column is taller.
 */
const COLUMN = 'grid grid-cols-1 content-start gap-4'

/** What belongs to the user and the application rather than to a project. */
export function SettingsScreen() {
  const { t } = useTranslation()
  return (
    <HeaderContent title={t('settings.title')} description={t('settings.subtitle')} narrow>
      <SectionPair>
        <div className={COLUMN}>
          <AccountCard />
          <AboutCard />
          <QuitCard />
        </div>
        <div className={COLUMN}>
          <DisplayCard />
          <CreditsCard />
        </div>
      </SectionPair>
    </HeaderContent>
  )
}
