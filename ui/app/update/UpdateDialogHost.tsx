/*
 * Feeds the dialog from the shared update state, so that the dialog itself depends on props alone
 * and knows nothing of the machine.
 */
import { useAppUpdate } from '../../client/appUpdate'
import { UpdateDialog } from './UpdateDialog'

export function UpdateDialogHost() {
  const update = useAppUpdate()
  return (
    <UpdateDialog
      open={update.open}
      version={update.latestVersion}
      notes={update.latestNotes}
      isInstalling={update.isInstalling}
      download={update.download}
      error={update.status === 'error'}
      onCancel={update.handleCancel}
      onUpdate={update.handleInstall}
    />
  )
}
