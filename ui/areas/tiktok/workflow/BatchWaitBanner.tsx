/*
 * Tells how many batches of a run are done, out of how many, and at what time it goes on. It only
 * reads the run it is given and holds no timer of its own.
 */
import { Info } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { momentText } from '../work/clockText'
import type { RunState } from '../work/tiktokState'

/** Says when a run goes on that has reached videos of a later time. */
export function BatchWaitBanner({ run }: { run: RunState }) {
  const { t } = useTranslation()
  // Only a waiting run is read for its batch counts and its time, so this check has to come first.
  if (run.kind !== 'waiting') return null
  const { completedBatches: done, totalBatches: total, until } = run
  return (
    <Alert variant="info" role="status" className="gap-y-0 py-2">
      <Info aria-hidden />
      <AlertTitle>{t('tiktok.uploader.batchWait.title', { done, total })}</AlertTitle>
      <AlertDescription className="text-xs">
        {t('tiktok.uploader.batchWait.body', { time: momentText(until) })}
      </AlertDescription>
    </Alert>
  )
}
