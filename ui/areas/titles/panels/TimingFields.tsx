/*
 * Offers the start and the hold time of a title in seconds, and below them a hint on what the
 * videos allow. The limit comes from TimeLimitContext, so the hint can also be used alone with
 * just a start time. The hint only informs: the bounds of the two fields don't depend on it.
 */
import { useContext } from 'react'
import { useTranslation } from 'react-i18next'
import { formatNumber } from '../../../kit/format'
import {
  HOLD_MIN_SEC,
  isStartTooLate,
  maxHoldSec,
  TimeLimitContext,
  timeLimitValues,
} from '../work/timeLimit'
import { SecondsField } from './fields'

interface TimingFieldsProps {
  /** All in seconds. */
  startSec: number
  onStart(sec: number): void
  holdSec: number
  onHold(sec: number): void
  /**
   * Without it, HOLD_MIN_SEC is the least that can be set.
   */
  holdMin?: number
}

/** When a title appears, and how long it stays. */
export function TimingFields({ startSec, holdSec, holdMin, ...events }: TimingFieldsProps) {
  const { t } = useTranslation()
  return (
    <>
      <SecondsField
        label={t('autoThumbnail.fieldStartSec')}
        max={600}
        value={startSec}
        onChange={events.onStart}
      />
      <SecondsField
        label={t('autoThumbnail.fieldHoldSec')}
        min={holdMin ?? HOLD_MIN_SEC}
        max={60}
        value={holdSec}
        onChange={events.onHold}
      />
      <TimeLimitHint startSec={startSec} />
    </>
  )
}

/** What the shortest video allows; nothing as long as none is known. */
export function TimeLimitHint({ startSec }: { startSec: number }) {
  const { t } = useTranslation()
  const limit = useContext(TimeLimitContext)
  if (!limit) return null
  const values = timeLimitValues(limit)
  // Decided before the longest hold is worked out, so a start that is too late gets the warning
  // alone, without advice on a hold time.
  if (isStartTooLate({ startSec }, limit)) {
    return (
      <p className="text-destructive-foreground text-sm">
        {t('autoThumbnail.startTooLate', values)}
      </p>
    )
  }
  const holdMax = formatNumber(maxHoldSec(limit, startSec))
  return (
    <p className="text-muted-foreground text-xs">
      {t('autoThumbnail.videoLimitHint', values)}{' '}
      {t('autoThumbnail.videoLimitHoldHint', { holdMax })}
    </p>
  )
}
