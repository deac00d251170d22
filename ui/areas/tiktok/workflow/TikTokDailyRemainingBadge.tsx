import { useTranslation } from 'react-i18next'
import { useTikTokWork } from '../work/tiktokWork'

/** How many videos all accounts together may still post today. Nothing while there is no account. */
export function TikTokDailyRemainingBadge() {
  const { t } = useTranslation()
  const { profiles, remainingByProfile } = useTikTokWork()
  const remaining = Object.values(remainingByProfile).reduce((sum, count) => sum + count, 0)
  if (profiles.length === 0) return null
  return (
    <p className="whitespace-nowrap text-muted-foreground text-sm tabular-nums">
      ({t('workflow.quotaLeftDaily', { remaining })})
    </p>
  )
}
