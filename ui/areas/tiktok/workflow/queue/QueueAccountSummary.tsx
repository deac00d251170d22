/*
 * Sums up the shown part of the queue in one line, either for all accounts or for the chosen one.
 * The counts come ready from the summary; the work state adds when posting goes on and whether the
 * account has room left. With one account chosen, its waiting videos can be cancelled together.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '../../../../kit/controls/Button'
import { Spinner } from '../../../../kit/controls/Spinner'
import { clockText } from '../../work/clockText'
import { profileDisplayName } from '../../work/tiktokProfiles'
import { useTikTokWork } from '../../work/tiktokWork'
import type { QueueCancelRequest } from './queueCancel'
import type { AccountQueueSummary, QueueSummary } from './queueRows'

interface QueueAccountSummaryProps {
  /** Of what is shown. */
  summary: QueueSummary
  /** Undefined while all accounts are shown. */
  account: AccountQueueSummary | undefined
  /**
   * Receives the ids of the waiting videos, so those already posted or under way are not part of
   * the request.
   */
  onCancel(request: QueueCancelRequest): void
}

/** How many videos are posted, wait or have failed. */
export function QueueAccountSummary({ summary, account, onCancel }: QueueAccountSummaryProps) {
  const { t } = useTranslation()
  const { run, waits, remainingByProfile } = useTikTokWork()
  // If a wait has a time of its own, that is told elsewhere on the board, and the time is left out
  // of this line.
  const isToldBelow = waits.some(({ until }) => until !== null)
  const { total, done, accepted, waiting, failed, running } = summary
  // Parts that don't apply are false or empty and get dropped before joining, so no separator is
  // left dangling: 2 videos with 1 waiting read "2 videos · 1 waiting". Not every kind of run has
  // a time, hence the check for the field first.
  const counts = [
    t('tiktok.uploader.accountVideos', { count: total }),
    done > 0 && t('tiktok.uploader.accountDone', { count: done }),
    accepted > 0 && t('tiktok.uploader.accountAccepted', { count: accepted }),
    waiting.length > 0 && t('tiktok.uploader.accountWaiting', { count: waiting.length }),
    'until' in run &&
      run.kind !== 'telling' &&
      run.until &&
      !isToldBelow &&
      t('tiktok.uploader.goesOnAt', { time: clockText(run.until) }),
  ]
  // Failures and missing room stand outside the joined counts because they have their own colour,
  // and so bring their own separator. Room is compared with 0 exactly, so an unknown count isn't
  // reported as full.
  return (
    <div className="flex min-h-7 items-center gap-2 text-sm">
      {running && <Spinner />}
      <p className="grow tabular-nums">
        {counts.filter(Boolean).join(' · ')}
        {failed > 0 && (
          <span className="text-destructive-foreground">
            {' · '}
            {t('tiktok.uploader.accountFailed', { count: failed })}
          </span>
        )}
        {account && remainingByProfile[account.profile.id] === 0 && (
          <span className="text-warning-foreground">
            {' · '}
            {t('tiktok.uploader.accountNoRoom')}
          </span>
        )}
      </p>
      {account && waiting.length > 0 && (
        <Button
          size="sm"
          variant="destructive-outline"
          onClick={() =>
            onCancel({ kind: 'account', ids: waiting, name: profileDisplayName(account.profile) })
          }
        >
          {t('tiktok.uploader.cancelAccountRest')}
        </Button>
      )}
    </div>
  )
}
