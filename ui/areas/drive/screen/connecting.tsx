/*
 * Provides the button that starts a connection and the note on how it goes. Both read the same
 * connection object, so the spinner and the waiting text appear together.
 */
import { HardDrive } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import type { DriveConnection } from '../work/useDriveConnection'

interface ConnectingProps {
  connection: DriveConnection
}

interface ConnectButtonProps extends ConnectingProps, ButtonProps {
  /** The access to a Drive has expired. */
  isAgain?: boolean
}

/**
 * The caller's props are spread last and win over the ones set here, including onClick and
 * aria-disabled.
 */
export function ConnectButton({ connection, isAgain = false, ...button }: ConnectButtonProps) {
  const { t } = useTranslation()
  const isConnecting = connection.underWay === 'connect'
  return (
    <Button aria-disabled={isConnecting} onClick={connection.connect} {...button}>
      {isConnecting ? <Spinner /> : <HardDrive />}
      {t(isAgain ? 'settings.driveReconnect' : 'settings.driveConnect')}
    </Button>
  )
}

/** How it goes, or why it has come to nothing. */
export function ConnectingNote({ connection }: ConnectingProps) {
  const { t } = useTranslation()
  const { underWay, problem } = connection
  // The status paragraph stays in place while empty, since screen readers announce changes to a
  // live region more reliably than one newly inserted.
  return (
    <div className="text-sm">
      <p role="status" className="text-muted-foreground">
        {underWay === 'connect' && t('settings.driveWaiting')}
      </p>
      {problem && (
        <p role="alert" className="text-destructive-foreground">
          {t(problem)}
        </p>
      )}
    </div>
  )
}
