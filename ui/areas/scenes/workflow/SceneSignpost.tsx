/*
 * Renders two buttons that lead across the canvas, one back to the videos and one onwards, whose
 * goal depends on the state of the work.
 */
import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { LeadButton } from '../../../kit/canvas/LeadButton'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
import { isExportableVideo, useSceneWorkflow } from './sceneWorkflow'
import { sceneOf } from './useLeadTo'

/** Leads to the videos, and onwards, while these are out of view. */
export const SceneSignpost = () => (
  <div className="flex gap-2">
    <LeadButton to="videos" sceneOf={sceneOf}>
      <ArrowLeft />
      {useTranslation().t('sceneWorkflow.step1')}
    </LeadButton>
    <Onwards />
  </div>
)

/** To the button that saves the clips, or else to the clips. */
function Onwards() {
  const { t } = useTranslation()
  const { state, clips } = useSceneWorkflow()
  const { run, splitting, summary, videos } = state
  const seesExport = useIsInView('export')
  // A summary means that an export has ended, so the way then leads to its results and not to
  // another export.
  const isReady = !splitting && !summary && videos.some(isExportableVideo)
  // Once the export step is in view, the button points past it to the results. With no clips there
  // and no splitting under way, it disappears. During a run with 0 of 3 videos done, it reads 1 of
  // 3, since the first is in the making.
  const step = isReady && !seesExport ? 'export' : 'results'
  if (step === 'results' && clips.length === 0 && !splitting) return null
  return (
    <LeadButton to={step} sceneOf={sceneOf} variant="default">
      {step === 'export'
        ? t('sceneWorkflow.exportButton')
        : splitting && run
          ? t('editWorkflow.savingProgress', { current: run.done + 1, total: run.videos.length })
          : t('editWorkflow.resultsTitle', { count: clips.length })}
      <ArrowRight />
    </LeadButton>
  )
}
