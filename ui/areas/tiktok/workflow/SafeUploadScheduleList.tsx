/*
 * Lists a daily number of videos for each stage of a new channel's life, with a note below. The
 * numbers are part of the translations, so nothing here enforces them.
 */
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'

/**
 * Shown in this order. Each stage needs both a label and a value among the translations.
 */
const STAGES = ['week1', 'week2', 'week3', 'week4', 'month2'] as const

/** How many videos a new channel may post a day, without being taken for spam. */
export function SafeUploadScheduleList({ className }: { className?: string }) {
  const { t } = useTranslation()
  return (
    <div className={cn('grid gap-1.5 rounded-xl bg-muted px-3 py-2.5 text-xs', className)}>
      <dl className="grid gap-x-4 gap-y-1">
        {STAGES.map((stage) => (
          <div key={stage} className="flex justify-between gap-2">
            <dt>{t(`safeUploadTip.${stage}.label`)}</dt>
            <dd className="text-muted-foreground">{t(`safeUploadTip.${stage}.value`)}</dd>
          </div>
        ))}
      </dl>
      <p className="text-muted-foreground">{t('safeUploadTip.note')}</p>
    </div>
  )
}
