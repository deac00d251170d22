/*
 * Offers buttons that lead across the canvas, one to the clips and one towards the videos. The
 * second changes with the batch: it tells the percentage while busy, else what the clips allow,
 * and points to the next step once the finished results are in view. With nothing to tell, it is
 * left out.
 */
import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useIsInView, useTouchesView } from '../../../kit/canvas/useLeadToStep'
import { hasEnoughFiles, selectEstimatable } from '../work/pools'
import { LeadButton } from './LeadButton'
import { missingFiles } from './limitReason'
import { useProgress } from './useProgress'
import { isBusy, useBatch, useMediaPool } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/** Leads to the clips, and to the videos, while these are out of view. */
export function Signpost() {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  // Decides between the short name for the clips and the title of the first step.
  const hasClips = useMediaPool(({ pools }) => hasEnoughFiles(pools))
  return (
    <div className="flex gap-2">
      <LeadButton to="vOpen">
        <ArrowLeft />
        {hasClips ? texts.clips : t('workflow.step1')}
      </LeadButton>
      <ToVideos />
    </div>
  )
}

/** Also says how the videos are coming on. */
function ToVideos() {
  const { t } = useTranslation()
  const busy = useBatch(isBusy)
  const { percent } = useProgress()
  const prospect = useProspect()
  const isComplete = useBatch((batch) => batch.matches({ run: 'complete' }))
  const seesResults = useIsInView('results')
  // False for null and for 0, so the button stands out just when at least one video can be made.
  const canMake = useBatch(({ context }) => Boolean(context.maxOutputCount))
  // The emphasis is dropped while the output step touches the view, as its own button can be seen
  // there.
  const seesButton = useTouchesView('output')
  // Progress goes before the prospect while busy; 41.6 percent is shown as 42%.
  const news = busy ? `${t('workflow.outputTitle')} ${Math.round(percent)}%` : prospect
  if (isComplete && seesResults) {
    return (
      <LeadButton to="next">
        {t('nextStep.tab')}
        <ArrowRight />
      </LeadButton>
    )
  }
  return (
    news && (
      <LeadButton
        to={busy ? 'results' : 'output'}
        variant={canMake && !seesButton ? 'default' : 'outline'}
      >
        {news}
        <ArrowRight />
      </LeadButton>
    )
  )
}

/** What can be made of the clips; null while some section has none. */
function useProspect(): string | null {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const pools = useMediaPool((context) => context.pools)
  const max = useBatch(({ context }) => context.maxOutputCount)
  const estimateFailed = useBatch(({ context }) => context.estimateFailed)
  // No estimate yet is no news, and with files missing a maximum says nothing of the current
  // clips.
  if (max === null || missingFiles(t, pools, selectEstimatable(pools)) !== null) return null
  if (max > 0) return texts.enoughFor(max)
  // Here the maximum is 0, either because the estimate failed or because the clips allow no video.
  return t(estimateFailed ? 'review.estimateFailed' : 'review.limitTitleNone')
}
