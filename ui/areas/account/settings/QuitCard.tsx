import { Power } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { invokeAppQuit } from '../../../client/ipcClient'
import { Button } from '../../../kit/controls/Button'
import { mayEndWork } from '../../../project/mayEndWork'
import { SettingsCard } from './SettingsCard'

export function QuitCard() {
  const { t } = useTranslation()
  const quit = async () => {
    if (await mayEndWork('quit')) invokeAppQuit()
  }
  return (
    <SettingsCard title={t('settings.quit')} description={t('settings.quitDesc')}>
      <Button size="sm" variant="destructive" className="justify-self-start" onClick={quit}>
        <Power />
        {t('settings.quit')}
      </Button>
    </SettingsCard>
  )
}
