import { useEffect } from 'react'
import { toast } from 'sonner'
import { invokeProjectsListLost } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'

const TOAST = 'projects-listLost'

/** Says so when the list of projects is lost, for otherwise they themselves would seem to be. */
export function LostList() {
  useEffect(() => {
    inBackground(tell())
    return () => void toast.dismiss(TOAST) // before a sign-in, there is nothing to click
  }, [])
  return null
}

async function tell() {
  if (!(await invokeProjectsListLost())) return
  toast.warning(i18n.t('projects.listLost.title'), {
    id: TOAST,
    description: i18n.t('projects.listLost.description'),
    duration: Infinity,
    closeButton: true,
  })
}
