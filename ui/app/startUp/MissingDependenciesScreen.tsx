/*
 * Tells that FFmpeg was not found, with the error from the app machine as detail, and sends the
 * machine an event to check again when the button is pressed.
 */
import { useTranslation } from 'react-i18next'
import { AppMachineContext } from '../appMachine'
import { StartFailure } from './StartFailure'

export function MissingDependenciesScreen() {
  const { t } = useTranslation()
  const { send } = AppMachineContext.useActorRef()
  const error = AppMachineContext.useSelector(({ context }) => context.ffmpegError)
  return (
    <StartFailure
      title={t('error.ffmpegNotFound')}
      hint={t('error.ffmpegHint')}
      detail={error}
      retryLabel={t('error.ffmpegRetry')}
      onRetry={() => send({ type: 'RETRY_FFMPEG' })}
      filled={1}
    />
  )
}
