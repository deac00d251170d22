/*
 * Offers to quit the application, and asks mayEndWork before it does.
 */
import { Power } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { invokeAppQuit } from '../../../client/ipcClient'
import { Section } from '../../../kit/content/Section'
import { Button } from '../../../kit/controls/Button'
import { mayEndWork } from '../../../project/mayEndWork'

export function QuitCard() {
  const { t } = useTranslation()
  const quit = async () => {
    // The wait matters: the application is told to quit only once the answer is in, and a refusal
    // leaves it running with nothing changed.
    if (await mayEndWork('quit')) invokeAppQuit()
  }
  return (
    <Section
      title={t('settings.quit')}
      description={t('settings.quitDesc')}
      action={
        <Button variant="outline" onClick={quit}>
          <Power />
          {t('settings.quit')}
        </Button>
      }
    />
  )
}
