import { useTranslation } from 'react-i18next'
import { MOST_VIDEOS } from '../work/composeDraft'
import { useTikTokWork } from '../work/tiktokWork'
import { useActiveDraft } from './useActiveDraft'

/** Says which of the videos that were last added to the chosen account were left out. */
export function AddNoticeLine() {
  const { t } = useTranslation()
  const { notice } = useTikTokWork()
  const { profileId } = useActiveDraft()
  if (notice?.profileId !== profileId) return null
  const { taken, waiting, posted, tooMany } = notice
  const texts = [
    taken > 0 && t('tiktok.uploader.videoTaken', { count: taken }),
    waiting > 0 && t('tiktok.uploader.videoWaiting', { count: waiting }),
    posted > 0 && t('tiktok.uploader.videoPosted', { count: posted }),
    tooMany > 0 && t('tiktok.uploader.tooMany', { count: tooMany, most: MOST_VIDEOS }),
  ].filter(Boolean)
  if (texts.length === 0) return null
  return (
    <p role="alert" className="text-warning-foreground">
      {texts.join(' ')}
    </p>
  )
}
