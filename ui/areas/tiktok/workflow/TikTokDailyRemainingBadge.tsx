import { useTranslation } from 'react-i18next'
import { useTikTokWork } from '../work/tiktokWork'
import { useRemainingToday } from './useRemainingToday'

/** How many videos may still be posted today. Nothing while there is no account. */
export function TikTokDailyRemainingBadge() {
  const { t } = useTranslation()
  const { profiles } = useTikTokWork()
  const remaining = useRemainingToday()
  if (profiles.length === 0) return null
  return (
    <p className="whitespace-nowrap text-muted-foreground text-sm tabular-nums">
      ({t('workflow.quotaLeftDaily', { remaining })})
    </p>
  )
}
