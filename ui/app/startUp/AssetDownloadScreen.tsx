/*
 * Shows how far the download of the files needed at the start has come, or a failure with a way to
 * try again. It draws from three values in the context of the app machine: status, error and
 * progress. The progress feeds two displays, a percentage for the current file and the filling of
 * the fan for all files together. Trying again only sends an event to the machine, and nothing is
 * kept here.
 */
import { useTranslation } from 'react-i18next'
import type { AssetProgress } from '../../../common/assets'
import { Progress } from '../../kit/controls/Progress'
import { megabytesWith } from '../../kit/format'
import { AppMachineContext } from '../appMachine'
import { StartFailure } from './StartFailure'
import { StartHint, StartScreen, StartTitle } from './StartScreen'
import { useScreenState } from './useScreenState'

export const formatDownloadSize = megabytesWith(1)

/**
 * A total of 0 gives 0 instead of a division by zero, and more bytes than announced still give no
 * more than 1.
 */
const shareOf = ({ received, total }: AssetProgress) =>
  total > 0 ? Math.min(received / total, 1) : 0

export function AssetDownloadScreen() {
  const { t } = useTranslation()
  const { send } = AppMachineContext.useActorRef()
  const hasFailed = useScreenState(({ context }) => context.assetStatus === 'error')
  const error = useScreenState(({ context }) => context.assetError)
  // The index counts from 1. With the second of three files half received, the share is (2 - 1 +
  // 0.5) / 3 = 0.5 and the fan is filled to 1 + 3 * 0.5 = 2.5.
  const progress = useScreenState(({ context }) => context.assetProgress)
  // The bar begins anew with each file; the fan fills once for all of them.
  const share = progress
    ? (progress.index - 1 + shareOf(progress)) / Math.max(progress.count, 1)
    : 0
  if (hasFailed) {
    return (
      <StartFailure
        title={t('assets.errorTitle')}
        hint={t('assets.errorHint')}
        detail={error}
        retryLabel={t('assets.retry')}
        onRetry={() => send({ type: 'RETRY_ASSETS' })}
        filled={1}
      />
    )
  }
  const percent = progress ? Math.round(shareOf(progress) * 100) : 0
  return (
    <StartScreen filled={1 + 3 * share}>
      <StartTitle>{t('assets.title')}</StartTitle>
      <StartHint>{t('assets.subtitle')}</StartHint>
      <p id="assets-percent" className="display-title mt-8 font-sans text-7xl tabular-nums">
        {percent}%
      </p>
      <Progress value={percent} aria-labelledby="assets-percent" className="my-4 max-w-96" />
      <DownloadStatus progress={progress} />
    </StartScreen>
  )
}

/**
 * Null means that no file has begun. A total of 0 is shown as a question mark, and the line that
 * counts files is left out when there is only one.
 */
function DownloadStatus({ progress }: { progress: AssetProgress | null }) {
  const { t } = useTranslation()
  if (!progress) return <p>{t('assets.preparing')}</p>
  const { phase, received, total, index, count } = progress
  const sizes = {
    received: formatDownloadSize(received),
    total: total > 0 ? formatDownloadSize(total) : '?',
  }
  return (
    <>
      <p className="tabular-nums">
        {phase === 'verify' ? t('assets.verifying') : t('assets.downloading', sizes)}
      </p>
      {count > 1 && (
        <p className="mt-1 text-muted-foreground tabular-nums">
          {t('assets.fileCount', { index, count })}
        </p>
      )}
    </>
  )
}
