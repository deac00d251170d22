import { useEffect } from 'react'
import { toast } from 'sonner'
import { invokeProjectsListLost } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'

/** Says so when the list of projects is lost, for otherwise they themselves would seem to be. */
export function LostList() {
  useEffect(() => inBackground(tell()), [])
  return null
}

async function tell() {
  if (!(await invokeProjectsListLost())) return
  toast.warning(i18n.t('projects.listLost.title'), {
    description: i18n.t('projects.listLost.description'),
    duration: Infinity,
    closeButton: true,
  })
}
