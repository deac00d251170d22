import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { LeadButton } from '../../../kit/canvas/LeadButton'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
import { useTikTokWork } from '../work/tiktokWork'
import { useQueueRows } from './queue/useQueueRows'
import { viewOf } from './useLeadTo'

/** Leads to the videos, and onwards, while these are out of view. */
export function TikTokSignpost() {
  const { t } = useTranslation()
  const { profiles } = useTikTokWork()
  return (
    <div className="flex gap-2">
      {profiles.length > 0 && (
        <LeadButton to="videos" viewOf={viewOf}>
          <ArrowLeft />
          {t('tiktokWorkflow.step2')}
        </LeadButton>
      )}
      <Onwards />
    </div>
  )
}

/** To the settings and the button that posts, or else to the queue. */
function Onwards() {
  const { t } = useTranslation()
  const { blocker } = useTikTokWork()
  const { rows } = useQueueRows()
  const seesPost = useIsInView('post')
  const seesSettings = useIsInView('settings')
  if (blocker === 'noVideos' || seesPost) {
    return (
      rows.length > 0 && (
        <LeadButton to="results" viewOf={viewOf} variant="default">
          {t('tiktokWorkflow.tabResults')}
          <ArrowRight />
        </LeadButton>
      )
    )
  }
  return (
    <LeadButton to={seesSettings ? 'post' : 'settings'} viewOf={viewOf} variant="default">
      {t(seesSettings ? 'tiktokWorkflow.step4' : 'tiktokWorkflow.step3')}
      <ArrowRight />
    </LeadButton>
  )
}
