import { useTranslation } from 'react-i18next'
import { useOutlook, useTikTokWork } from '../work/tiktokWork'

/** Before a start: how many videos of all accounts it posts. */
export function RunSize() {
  const { t } = useTranslation()
  const { drafts, dailyLimit } = useTikTokWork()
  const total = Object.entries(useOutlook()).reduce(
    (sum, [id, { count }]) => sum + (drafts[id]?.isLeftOut ? 0 : count),
    0,
  )
  if (total === 0) return null
  return (
    <p className="text-muted-foreground text-xs">
      {t('refactor.batchPreview', { count: total, limit: dailyLimit })}
    </p>
  )
}
