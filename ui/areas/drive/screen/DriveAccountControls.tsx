/*
 * Draws the account, its connect and disconnect buttons and their messages as one fragment,
 * without a section around them. The status query decides which buttons appear, while the
 * connection decides what they do and when they are disabled. A failed backup is read from the
 * driveLastError atom and shown as a warning, and a failed connection as an alert below it.
 */
import { useAtom } from '@xstate/store-react'
import { CircleCheck, HardDrive, TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { DriveStatus } from '../../../../common/drive'
import { Alert, AlertDescription } from '../../../kit/content/Alert'
import { CutText } from '../../../kit/content/CutText'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { driveLastError } from '../work/autoBackup'
import type { DriveConnection } from '../work/useDriveConnection'

interface DriveAccountControlsProps {
  /** Without data while it is loading. */
  drive: { data?: DriveStatus | undefined; isPending: boolean }
  connection: DriveConnection
}

export function DriveAccountControls({ drive, connection }: DriveAccountControlsProps) {
  const { t } = useTranslation()
  const lastError = useAtom(driveLastError())
  // Without data the account counts as not connected, so the connect button stands there from the
  // first render, disabled as long as the query is pending. With connected and needsReconnect both
  // true, the reconnect and the disconnect button are shown side by side.
  const { connected = false, needsReconnect = false, email } = drive.data ?? {}
  const { underWay, problem, connect, disconnect } = connection
  const isConnecting = underWay === 'connect'

  // Held back while the connection has a problem of its own, which is shown at the end. The stored
  // error is a translation key, put after a general sentence that not everything was backed up.
  const backupProblem =
    lastError && !problem ? `${t('drive.notAllBackedUp')} ${t(lastError)}` : null
  // One warning at a time: expired access hides the backup error.
  const warning = needsReconnect ? t('settings.driveReauth') : backupProblem
  return (
    <>
      <div className="flex flex-wrap items-center gap-3">
        {connected && !needsReconnect ? (
          <span className="flex min-w-0 items-center gap-2 text-sm">
            <CircleCheck aria-hidden className="size-4 shrink-0 text-success" />
            <CutText>{email ?? t('settings.driveConnected')}</CutText>
          </span>
        ) : (
          <Button disabled={isConnecting || drive.isPending} onClick={connect}>
            {isConnecting ? <Spinner /> : <HardDrive />}
            {t(needsReconnect ? 'settings.driveReconnect' : 'settings.driveConnect')}
          </Button>
        )}
        {connected && (
          <Button variant="outline" disabled={underWay === 'disconnect'} onClick={disconnect}>
            {underWay === 'disconnect' && <Spinner />}
            {t('settings.driveDisconnect')}
          </Button>
        )}
        <p role="status" className="text-muted-foreground text-sm">
          {isConnecting && t('settings.driveWaiting')}
        </p>
      </div>
      {warning && (
        <Alert variant="warning">
          <TriangleAlert />
          <AlertDescription className="text-foreground">{warning}</AlertDescription>
        </Alert>
      )}
      {problem && (
        <p role="alert" className="text-destructive-foreground text-sm">
          {t(problem)}
        </p>
      )}
    </>
  )
}
