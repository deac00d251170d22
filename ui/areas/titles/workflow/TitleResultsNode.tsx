import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { TITLE_CARD_DIR } from '../../../../common/projects'
import { freeformSnapshotSec } from '../../../../common/titles/freeformConfig'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { useFileProblemText } from '../../../media/fileProblems'
import { ExportProgress } from '../../../project/exportWorkflow/ExportProgress'
import { useExportWorkflow } from '../../../project/exportWorkflow/exportWorkflow'
import { ResultsNode } from '../../../project/exportWorkflow/ResultsNode'
import { DriveOffer } from '../../drive/DriveOffer'
import { isFreeform } from '../work/titleTemplates'
import { isComplete, type TitleSummary } from '../work/titleVideo'
import { useTitleWorkflow } from './titleWorkflow'

/** How the export goes, and the videos with titles. */
export function TitleResultsNode() {
  const { t } = useTranslation()
  const { files } = useExportWorkflow()
  const { state, actions } = useTitleWorkflow()
  const { run, summary, sharedConfig } = state
  const hasFailed = Boolean(summary?.failedName || summary?.leftOut)
  return (
    <ResultsNode
      summary={summary}
      isComplete={isComplete(summary)}
      failure={summary && hasFailed && <Failure {...summary} />}
      progress={
        run && (
          <ExportProgress
            run={run}
            secs={run.videos.map(({ durationSec }) => durationSec ?? 1)}
            onCancel={actions.handleCancel}
          />
        )
      }
      title={
        summary && !hasFailed
          ? t('autoThumbnail.batchDone', { ...summary })
          : t('titleWorkflow.resultsTitle', { count: files.length })
      }
      folder={TITLE_CARD_DIR}
      moment={isFreeform(sharedConfig) ? freeformSnapshotSec(sharedConfig) : undefined}
    >
      <DriveOffer paths={files.map(({ path }) => path)} />
    </ResultsNode>
  )
}

/** How many videos were made, which ones could not be, and why. */
function Failure({ done, total, failedName, problem, leftOut }: TitleSummary) {
  const { t } = useTranslation()
  const problemText = useFileProblemText()
  return (
    <Alert variant="error" className={`max-h-44 shrink-0 ${CANVAS_LIST}`}>
      <TriangleAlert aria-hidden />
      <AlertTitle>{t('autoThumbnail.batchDone', { done, total })}</AlertTitle>
      <AlertDescription className="gap-1 wrap-anywhere">
        {failedName && (
          <p>
            {t('autoThumbnail.batchStopped', { name: failedName })} {problemText(problem)}
          </p>
        )}
        {leftOut?.map(({ id, fileName, fault }) => (
          <p key={id}>
            <strong className="font-medium text-foreground">{fileName}</strong>:{' '}
            {fault && t(`exportWorkflow.fault.${fault}`)}
          </p>
        ))}
      </AlertDescription>
    </Alert>
  )
}
