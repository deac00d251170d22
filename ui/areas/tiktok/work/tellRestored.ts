import { toast } from 'sonner'
import { invokeTiktokRecordsDamaged } from '../../../client/ipcClient'
import { i18n } from '../../../i18n/i18n'

/** A file of the host was damaged, as by a power cut. Mostly nothing is missing, but only the user can tell. */
export async function tellRestored(): Promise<void> {
  if (!(await invokeTiktokRecordsDamaged())) return
  toast.warning(i18n.t('tiktok.restored.title'), {
    description: i18n.t('tiktok.restored.description'),
    duration: Infinity,
    closeButton: true,
  })
}
