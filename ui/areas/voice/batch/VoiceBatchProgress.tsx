/*
 * Tells in one line how far the batch is, with a line below for each kind of problem. The main
 * line takes the first stage that applies: running, then saving, then done.
 */
import { useTranslation } from 'react-i18next'
import { Spinner } from '../../../kit/controls/Spinner'
import type { VoiceBatchSummary } from '../work/voiceBatch'
import { useCountsCredits } from '../work/voiceFlow'

/**
 * How far the voices are that were asked for, and what went wrong with them. Of most of it, a screen reader hears from
 * the results and the frame.
 */
export function VoiceBatchProgress({ summary }: { summary: VoiceBatchSummary }) {
  const { t } = useTranslation()
  const countsCredits = useCountsCredits()
  const { started: count, done, running, spent } = summary
  // Before anything has been started there is no progress to show, not even 0/0.
  if (count === 0) return null
  // Voices whose saving failed are still counted in saving. With saving 1 and saveFailed 1 this is
  // 0: the spinner stops, the line says done, and the problem line reports the one that failed.
  const saving = summary.saving - summary.saveFailed
  // The order here is the order of the lines, and a count of zero gives no line.
  const problems = (['failed', 'saveFailed', 'expired'] as const).filter((key) => summary[key] > 0)
  return (
    <div className="grid gap-1 text-sm tabular-nums">
      <p className="flex items-center gap-2">
        {(running > 0 || saving > 0) && <Spinner className="size-4 shrink-0" />}
        {running > 0
          ? t('voiceBatch.running', { done, count })
          : saving > 0
            ? t('voiceBatch.saving', { count: saving })
            : countsCredits
              ? t('voiceBatch.done', { done, count, num: spent })
              : t('voiceBatch.doneFree', { done, count })}
      </p>
      {problems.map((key) => (
        <p
          key={key}
          role={key === 'failed' ? undefined : 'alert'}
          className="text-destructive-foreground"
        >
          {t(`voiceBatch.${key === 'failed' && !countsCredits ? 'failedFree' : key}`, {
            count: summary[key],
          })}
        </p>
      ))}
    </div>
  )
}
