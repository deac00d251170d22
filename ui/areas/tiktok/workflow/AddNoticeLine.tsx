import { useTranslation } from 'react-i18next'
import { MOST_VIDEOS } from '../work/composeDraft'
import { useTikTokWork } from '../work/tiktokWork'
import { useActiveDraft } from './useActiveDraft'

/** Says which videos were not added, and how many are to be posted. */
export function AddNoticeLine() {
  const { t } = useTranslation()
  const { notice, dailyLimit: limit } = useTikTokWork()
  const { profileId, videos } = useActiveDraft()
  const { taken = 0, posted = 0, tooMany = 0 } = notice?.profileId === profileId ? notice : {}
  return (
    <div className="mt-3 grid gap-1 px-1 text-sm empty:hidden">
      {(taken > 0 || posted > 0 || tooMany > 0) && (
        <p role="alert" className="text-warning-foreground">
          {[
            taken > 0 && t('tiktok.uploader.videoTaken', { count: taken }),
            posted > 0 && t('tiktok.uploader.videoPosted', { count: posted }),
            tooMany > 0 && t('tiktok.uploader.tooMany', { count: tooMany, most: MOST_VIDEOS }),
          ]
            .filter(Boolean)
            .join(' ')}
        </p>
      )}
      {videos.length > 0 && (
        <p className="text-muted-foreground text-xs">
          {t('refactor.batchPreview', { total: videos.length, limit })}
        </p>
      )}
    </div>
  )
}
