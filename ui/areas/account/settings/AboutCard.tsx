/*
 * Shows the version of the application and, where updates can be looked for, a button for that and
 * its outcome. The card, the button and the outcome each read the same update state from
 * useAppUpdate instead of passing it on as props. A click calls triggerCheck, and the new status
 * then changes both the label of the button and the line under the version.
 */
import { CircleAlert, CircleArrowUp, CircleCheck, RefreshCw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useAppUpdate } from '../../../client/appUpdate'
import { Section } from '../../../kit/content/Section'
import { Button } from '../../../kit/controls/Button'
import { BusyLabel } from '../../../kit/controls/SteadyLabel'
import { styled } from '../../../kit/styled'

export function AboutCard() {
  const { t } = useTranslation()
  const { currentVersion, isAutoUpdateEnabled, isUnofficial } = useAppUpdate()
  // Both conditions must hold. An unofficial build gets neither button nor outcome, even with
  // automatic updates enabled, but a note instead.
  const canCheck = isAutoUpdateEnabled && !isUnofficial
  return (
    <Section
      title={t('settings.about')}
      description={
        <>
          {t('settings.version', { version: currentVersion ?? '-' })}
          {canCheck && <CheckOutcome />}
        </>
      }
      action={canCheck && <CheckButton />}
    >
      {isUnofficial && <p className="text-sm">{t('settings.unofficial')}</p>}
    </Section>
  )
}

function CheckButton() {
  const { t } = useTranslation()
  const { status, triggerCheck } = useAppUpdate()
  const isChecking = status === 'checking'
  // With aria-disabled, unlike disabled, the browser leaves the focus on the button while the
  // check runs, so keyboard users don't lose their place.
  return (
    <Button variant="outline" aria-disabled={isChecking} onClick={triggerCheck}>
      <BusyLabel isBusy={isChecking} icon={<RefreshCw />} busy={t('settings.checking')}>
        {t('settings.checkForUpdates')}
      </BusyLabel>
    </Button>
  )
}

function CheckOutcome() {
  const { t } = useTranslation()
  const { status, latestVersion } = useAppUpdate()
  // The status element stays in the page even when it is empty, because screen readers announce
  // changes inside a live region that already exists. While checking it has no content. An
  // available status without a latestVersion shows nothing either, as there would be no number to
  // name.
  return (
    <span role="status">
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
    </span>
  )
}

/**
 * Sizes the icons from here, so that each outcome can pass a bare icon and just its colour.
 */
const Outcome = styled(
  'span',
  'update-outcome',
  'mt-1 flex items-center gap-1.5 [&_svg]:size-4 [&_svg]:shrink-0',
)
