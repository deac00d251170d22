import { Power } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { invokeAppQuit } from '../../../client/ipcClient'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { SettingsCard } from './SettingsCard'

export function QuitCard() {
  const { t } = useTranslation()
  const [asking, setAsking] = useState(false)
  return (
    <SettingsCard title={t('settings.quit')} description={t('settings.quitDesc')}>
      <Button
        size="sm"
        variant="destructive"
        className="justify-self-start"
        onClick={() => setAsking(true)}
      >
        <Power />
        {t('settings.quit')}
      </Button>
      <Confirmation
        open={asking}
        onOpenChange={setAsking}
        title={t('settings.quitConfirmTitle')}
        description={t('settings.quitConfirmMessage')}
        cancel={t('settings.quitConfirmCancel')}
      >
        <Button variant="destructive" onClick={() => invokeAppQuit()}>
          {t('settings.quitConfirm')}
        </Button>
      </Confirmation>
    </SettingsCard>
  )
}
