/*
 * Shows a standing warning whose text takes the daily limit per account and the shortest interval
 * from the shared constants. It has no state and no condition, so whoever places it decides when
 * it is seen.
 */
import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { MAX_POSTS_PER_PROFILE_PER_DAY } from '../../../../common/tiktok'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { INTERVAL_MINUTES } from '../work/schedule'

/** Says that nothing is posted while the computer sleeps. */
export function KeepAwakeBanner() {
  const { t } = useTranslation()
  return (
    <Alert variant="warning" role="note" className="gap-y-0 py-2">
      <TriangleAlert aria-hidden />
      <AlertTitle>{t('tiktok.uploader.keepAwake.title')}</AlertTitle>
      <AlertDescription className="text-xs">
        {t('tiktok.uploader.keepAwake.body', {
          limit: MAX_POSTS_PER_PROFILE_PER_DAY,
          minutes: INTERVAL_MINUTES.min,
        })}
      </AlertDescription>
    </Alert>
  )
}
