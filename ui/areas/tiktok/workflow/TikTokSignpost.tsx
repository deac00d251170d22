import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { LeadButton } from '../../../kit/canvas/LeadButton'
import { useIsInView, useSeesBeginning } from '../../../kit/canvas/useLeadToStep'
import { useTikTokWork } from '../work/tiktokWork'
import { useQueueRows } from './queue/useQueueRows'
import { viewOf } from './useLeadTo'

/** Where the button that posts stands in its step: it is the first thing in the card, below the title. */
const START = { top: 73, end: 105 }

/** Leads to the steps that are out of view. */
export function TikTokSignpost() {
  const { profiles } = useTikTokWork()
  return (
    <div className="flex gap-2">
      {profiles.length > 0 && <Back />}
      <Onwards />
    </div>
  )
}

/** To the videos, and from there to the accounts, of which some may be left out. */
function Back() {
  const { t } = useTranslation()
  const seesVideos = useIsInView('videos', viewOf('videos'))
  return (
    <LeadButton to={seesVideos ? 'account' : 'videos'} viewOf={viewOf}>
      <ArrowLeft />
      {t(seesVideos ? 'tiktokWorkflow.step1' : 'tiktokWorkflow.step2')}
    </LeadButton>
  )
}

/** To the settings and the button that posts, or else to the queue. */
function Onwards() {
  const { t } = useTranslation()
  const { profiles, unassigned, blocker } = useTikTokWork()
  const { rows } = useQueueRows()
  const seesStart = useSeesBeginning('post', START.end)
  const seesSomeOfStart = useSeesBeginning('post', START.top)
  const seesSettings = useIsInView('settings')
  if (blocker === 'noVideos' || seesStart) {
    const isNext = blocker === 'noVideos' && unassigned === 0 && profiles.length > 0
    return (
      rows.length > 0 && (
        <LeadButton to="results" viewOf={viewOf} variant={isNext ? 'default' : 'outline'}>
          {t('tiktokWorkflow.tabResults')}
          <ArrowRight />
        </LeadButton>
      )
    )
  }
  const isNext = !seesSomeOfStart && !(blocker && seesSettings)
  return (
    <LeadButton
      to={seesSettings ? 'post' : 'settings'}
      viewOf={viewOf}
      variant={isNext ? 'default' : 'outline'}
    >
      {t(seesSettings ? 'tiktokWorkflow.step4' : 'tiktokWorkflow.step3')}
      <ArrowRight />
    </LeadButton>
  )
}
