import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { LeadButton } from '../../kit/canvas/LeadButton'
import { useIsInView } from '../../kit/canvas/useLeadToStep'
import { useExportWorkflow } from './exportWorkflow'
import { viewOf } from './useLeadTo'

/** Leads to the videos, and onwards, while these are out of view. */
export function ExportSignpost() {
  const { t } = useTranslation()
  const { texts } = useExportWorkflow()
  return (
    <div className="flex gap-2">
      <LeadButton to="videos" viewOf={viewOf}>
        <ArrowLeft />
        {t(`${texts}.step1`)}
      </LeadButton>
      <Onwards />
    </div>
  )
}

/** To the button that exports, or else to the results. */
function Onwards() {
  const { t } = useTranslation()
  const { texts, plan, run, summary, news, files } = useExportWorkflow()
  const seesExport = useIsInView('export')
  const step = plan.due.length > 0 && !run && !summary && !seesExport ? 'export' : 'results'
  if (step === 'results' && files.length === 0 && !run) return null
  return (
    <LeadButton to={step} viewOf={viewOf} variant="default">
      {step === 'export' ? t(`${texts}.exportButton`) : news}
      <ArrowRight />
    </LeadButton>
  )
}
