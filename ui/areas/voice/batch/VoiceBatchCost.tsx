/*
 * Lists what the pending voices will cost and what is left of the balance. The rows depend on what
 * is known: an unknown balance leaves the number of voices and the price, an unlimited one leaves
 * the number of voices alone, and a limited one adds what the user has and what remains. The
 * shortfall is not worked out here but comes from the parent.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'
import { isUnlimited } from '../../../kit/format'
import type { VoiceBatchSummary } from '../work/voiceBatch'
import { VOICE_SECTIONS } from '../work/voiceJob'

interface VoiceBatchCostProps {
  summary: Pick<VoiceBatchSummary, 'pendingBySection' | 'credits'>
  /** Null while nobody knows. */
  balance: number | null
  /** How many credits the user lacks. */
  missing: number
  /** Side by side, and without the sections. */
  inline?: boolean
}

/** What the next batch makes, and what it leaves of the credits. */
export function VoiceBatchCost(props: VoiceBatchCostProps) {
  const { t } = useTranslation()
  const { summary, balance, missing, inline = false } = props
  // Null for an unknown and for an unlimited balance alike, so the row with the price asks for
  // balance === null as well to tell the two apart.
  const limited = balance !== null && !isUnlimited(balance) ? balance : null
  // With a balance of 5000 and a price of 120 the last row says 4880. With a balance of 100 that
  // row is left out, as it would be negative, and the parent's missing of 20 is shown instead.
  const credits = (count: number) => t('voiceBatch.credits', { count })
  // Sections with nothing pending are dropped: open 1, body 2 and end 0 give a total of 3 and name
  // two sections.
  const counts = VOICE_SECTIONS.map((section) => ({
    count: summary.pendingBySection[section],
    label: t(`sections.${section}.label`),
  })).filter(({ count }) => count > 0)
  return (
    <dl className={cn('text-sm', inline ? 'flex flex-wrap gap-x-6 gap-y-1' : 'grid gap-1.5')}>
      <Row label={t('voiceBatch.willCreate')} inline={inline}>
        {t('voiceBatch.voices', { count: counts.reduce((sum, { count }) => sum + count, 0) })}
        {!inline && ` (${counts.map(({ label, count }) => `${label} ${count}`).join(' · ')})`}
      </Row>
      {(balance === null || limited !== null) && (
        <Row label={t('voiceBatch.willUse')} inline={inline}>
          <strong className={inline ? undefined : 'text-base'}>{credits(summary.credits)}</strong>
        </Row>
      )}
      {limited !== null && (
        <Row label={t('voiceBatch.have')} inline={inline}>
          {credits(limited)}
        </Row>
      )}
      {limited !== null && limited >= summary.credits && (
        <Row label={t('voiceBatch.after')} inline={inline}>
          {credits(limited - summary.credits)}
        </Row>
      )}
      {missing > 0 && (
        <Row
          label={t('voiceBatch.missing')}
          inline={inline}
          className="font-medium text-destructive-foreground"
        >
          {credits(missing)}
        </Row>
      )}
    </dl>
  )
}

interface RowProps {
  label: string
  inline: boolean
  className?: string
  children: ReactNode
}

/**
 * A row with a class of its own leaves its label unmuted, so that the colour of the warning covers
 * the label as well as the number.
 */
const Row = ({ label, inline, className, children }: RowProps) => (
  <div className={cn('flex items-baseline gap-2', !inline && 'justify-between', className)}>
    <dt className={className ? undefined : 'text-muted-foreground'}>{label}</dt>
    <dd className="tabular-nums">{children}</dd>
  </div>
)
