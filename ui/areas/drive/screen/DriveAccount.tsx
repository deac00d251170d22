/*
 * Shows the connected account with a button to disconnect, or a button to connect again in place
 * of the account when its access has expired. The connection comes from the parent, which also
 * hands it to the screen for connecting, so work under way and its problem are shared state. Below
 * the buttons stands at most one warning, made from the account's status and the last backup
 * error.
 */
import { useAtom } from '@xstate/store-react'
import { CircleCheck, TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { DriveStatus } from '../../../../common/drive'
import { Alert, AlertDescription } from '../../../kit/content/Alert'
import { CutText } from '../../../kit/content/CutText'
import { Section } from '../../../kit/content/Section'
import { Button } from '../../../kit/controls/Button'
import { useDriveTrial } from '../driveHooks'
import { driveLastError } from '../work/autoBackup'
import type { DriveConnection } from '../work/useDriveConnection'
import { ConnectButton, ConnectingNote } from './connecting'

interface DriveAccountProps {
  drive: Pick<DriveStatus, 'email' | 'needsReconnect'>
  connection: DriveConnection
}

/** The account that is connected, and what keeps it from taking files. */
export function DriveAccount({ drive, connection }: DriveAccountProps) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  const lastError = useAtom(driveLastError())
  const { needsReconnect, email } = drive
  const { underWay, problem, disconnect } = connection
  const isDisconnecting = underWay === 'disconnect'

  // The last error is a translation key, so it goes through t. It gives way to a connection
  // problem, which ConnectingNote already shows, so that two failures don't stand there at once.
  const backupProblem =
    lastError && !problem ? `${t('drive.notAllBackedUp')} ${t(lastError, trial)}` : null
  // Expired access wins over a backup error: with needsReconnect set and a full Drive recorded,
  // only the request to reconnect is shown.
  const warning = needsReconnect ? t('settings.driveReauth') : backupProblem
  return (
    <Section
      title={t('drive.accountTitle')}
      description={trial.context ? undefined : t('drive.accountDesc')}
    >
      <div className="[&_p:not(:empty)]:mt-2">
        <div className="flex flex-wrap items-center justify-between gap-3">
          {needsReconnect ? (
            <ConnectButton connection={connection} isAgain />
          ) : (
            <span className="flex min-w-0 flex-1 items-center gap-2 font-medium text-sm">
              <CircleCheck aria-hidden className="size-4 shrink-0 text-success" />
              <CutText>{email ?? t('settings.driveConnected')}</CutText>
            </span>
          )}
          <Button variant="outline" loading={isDisconnecting} onClick={disconnect}>
            {t('settings.driveDisconnect')}
          </Button>
        </div>
        <ConnectingNote connection={connection} />
      </div>
      {warning && (
        <Alert variant="warning">
          <TriangleAlert />
          <AlertDescription className="text-foreground">{warning}</AlertDescription>
        </Alert>
      )}
    </Section>
  )
}
