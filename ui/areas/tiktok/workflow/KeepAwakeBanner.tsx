import { useTranslation } from 'react-i18next'
import { MAX_POSTS_PER_PROFILE_PER_DAY } from '../../../../common/tiktok'
import { CanvasWarning } from '../../../kit/canvas/nodeParts'
import { INTERVAL_MINUTES } from '../work/schedule'

/** Says that nothing is posted while the computer sleeps. */
export function KeepAwakeBanner() {
  const { t } = useTranslation()
  return (
    <CanvasWarning>
      <strong className="font-medium">{t('tiktok.uploader.keepAwake.title')}</strong>
      <span className="text-muted-foreground text-xs">
        {t('tiktok.uploader.keepAwake.body', {
          limit: MAX_POSTS_PER_PROFILE_PER_DAY,
          minutes: INTERVAL_MINUTES.min,
        })}
      </span>
    </CanvasWarning>
  )
}
