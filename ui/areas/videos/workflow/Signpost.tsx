import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
import { Button } from '../../../kit/controls/Button'
import { missingFiles } from '../limitReason'
import { selectEstimatable } from '../pools'
import { useLeadTo } from './useLeadTo'
import { useProgress } from './useProgress'
import { isBusy, useBatch, useMediaPool } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/** Leads to the clips, and to the videos, while these are out of view. */
export const Signpost = () => (
  <div className="flex gap-2">
    <ToClips />
    <ToVideos />
  </div>
)

function ToClips() {
  const { t } = useTranslation()
  const isInView = useIsInView('vOpen')
  const leadTo = useLeadTo()
  if (isInView) return null
  return (
    <Button size="sm" variant="outline" onClick={() => leadTo('vOpen')}>
      <ArrowLeft />
      {t('workflow.step1')}
    </Button>
  )
}

/** Also says how the videos are coming on. */
function ToVideos() {
  const { t } = useTranslation()
  const busy = useBatch(isBusy)
  const step = busy ? 'results' : 'output'
  const isInView = useIsInView(step)
  const leadTo = useLeadTo()
  const { percent } = useProgress()
  const prospect = useProspect()
  const news = busy ? `${t('workflow.outputTitle')} ${Math.round(percent)}%` : prospect
  if (isInView || !news) return null
  return (
    <Button size="sm" onClick={() => leadTo(step)}>
      {news}
      <ArrowRight />
    </Button>
  )
}

/** What can be made of the clips; null while some section has none. */
function useProspect(): string | null {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const pools = useMediaPool((context) => context.pools)
  const max = useBatch(({ context }) => context.maxOutputCount)
  const estimateFailed = useBatch(({ context }) => context.estimateFailed)
  if (max === null || missingFiles(t, pools, selectEstimatable(pools)) !== null) return null
  if (max > 0) return texts.enoughFor(max)
  return t(estimateFailed ? 'review.estimateFailed' : 'review.limitTitleNone')
}
