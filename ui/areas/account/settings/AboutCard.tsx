import { CircleAlert, CircleArrowUp, CircleCheck, RefreshCw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useAppUpdate } from '../../../client/appUpdate'
import { Button } from '../../../kit/controls/Button'
import { styled } from '../../../kit/styled'
import { SettingsCard } from './SettingsCard'

export function AboutCard() {
  const { t } = useTranslation()
  const { currentVersion, isAutoUpdateEnabled, isUnofficial } = useAppUpdate()
  return (
    <SettingsCard
      title={t('settings.about')}
      description={t('settings.version', { version: currentVersion ?? '-' })}
    >
      {isAutoUpdateEnabled && !isUnofficial && <UpdateCheck />}
      {isUnofficial && <p className="text-sm">{t('settings.unofficial')}</p>}
    </SettingsCard>
  )
}

function UpdateCheck() {
  const { t } = useTranslation()
  const { status, latestVersion, triggerCheck } = useAppUpdate()
  const isChecking = status === 'checking'
  return (
    <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
      <Button variant="outline" disabled={isChecking} onClick={triggerCheck}>
        <RefreshCw className={isChecking ? 'animate-spin' : ''} />
        {isChecking ? t('settings.checking') : t('settings.checkForUpdates')}
      </Button>
      <div role="status" className="text-sm">
        {status === 'up-to-date' && (
          <Outcome className="text-success-foreground">
            <CircleCheck />
            {t('settings.upToDate')}
          </Outcome>
        )}
        {status === 'available' && latestVersion && (
          <Outcome className="text-warning-foreground">
            <CircleArrowUp />
            {t('settings.newVersionAvailable', { version: latestVersion })}
          </Outcome>
        )}
        {status === 'error' && (
          <Outcome className="text-destructive-foreground">
            <CircleAlert />
            {/* A check that failed leaves no version to install. */}
            {t(latestVersion ? 'update.errorTitle' : 'settings.updateCheckFailed')}
          </Outcome>
        )}
      </div>
    </div>
  )
}

const Outcome = styled('p', 'update-outcome', 'flex items-center gap-1.5 [&_svg]:size-4')
