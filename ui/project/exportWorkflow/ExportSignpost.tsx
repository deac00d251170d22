import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { LeadButton } from '../../kit/canvas/LeadButton'
import { useIsInView } from '../../kit/canvas/useLeadToStep'
import { useExportWorkflow } from './exportWorkflow'
import { viewOf } from './useLeadTo'

/** Leads to the videos, and onwards, while these are out of view. */
export function ExportSignpost() {
  const { t } = useTranslation()
  const { texts, hasVideos } = useExportWorkflow()
  return (
    <div className="flex gap-2">
      <LeadButton to="videos" viewOf={viewOf}>
        <ArrowLeft />
        {t(hasVideos ? `${texts}.tabVideos` : `${texts}.step1`)}
      </LeadButton>
      <Onwards />
    </div>
  )
}

/** To the step where the user goes on, or else to the results, and from there to the next tools. */
function Onwards() {
  const { t } = useTranslation()
  const { texts, due, run, summary, news, files } = useExportWorkflow()
  const seesEdit = useIsInView('edit')
  const seesExport = useIsInView('export')
  const seesResults = useIsInView('results')
  if (!summary && ((due === 'edit' && !seesEdit) || (due === 'export' && !seesExport))) {
    return (
      <LeadButton to={due} viewOf={viewOf} variant="default">
        {t(due === 'edit' ? `${texts}.openEditor` : `${texts}.exportButton`)}
        <ArrowRight />
      </LeadButton>
    )
  }
  if (files.length === 0 && !run) return null
  return seesResults && !run ? (
    <LeadButton to="next" viewOf={viewOf}>
      {t('nextStep.tab')}
      <ArrowRight />
    </LeadButton>
  ) : (
    <LeadButton to="results" viewOf={viewOf} variant={run ? 'default' : 'outline'}>
      {news}
      <ArrowRight />
    </LeadButton>
  )
}
