import { useTranslation } from 'react-i18next'
import { AppMachineContext } from '../appMachine'
import { StartFailure } from './StartFailure'

export function MissingDependenciesScreen() {
  const { t } = useTranslation()
  const { send } = AppMachineContext.useActorRef()
  return (
    <StartFailure
      title={t('error.ffmpegNotFound')}
      hint={t('error.ffmpegHint')}
      retryLabel={t('error.ffmpegRetry')}
      onRetry={() => send({ type: 'RETRY_FFMPEG' })}
      fan={{ filled: 1 }}
    />
  )
}
