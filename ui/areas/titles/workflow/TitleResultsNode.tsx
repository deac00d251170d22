import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { TITLE_CARD_DIR } from '../../../../common/projects'
import { freeformSnapshotSec } from '../../../../common/titles/freeformConfig'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { useFileProblemText } from '../../../media/fileProblems'
import { ExportProgress } from '../../../project/exportWorkflow/ExportProgress'
import { useExportWorkflow } from '../../../project/exportWorkflow/exportWorkflow'
import { ResultsNode } from '../../../project/exportWorkflow/ResultsNode'
import { DriveOffer } from '../../drive/DriveOffer'
import { isFreeform } from '../titleTemplates'
import type { TitleSummary } from '../titleVideo'
import { useTitleWorkflow } from './titleWorkflow'

/** How the export goes, and the videos with titles. */
export function TitleResultsNode() {
  const { t } = useTranslation()
  const { files } = useExportWorkflow()
  const { state, actions } = useTitleWorkflow()
  const { run, summary, sharedConfig } = state
  return (
    <ResultsNode
      summary={summary}
      isComplete={summary !== null && summary.done === summary.total}
      failure={summary?.failedName && <Failure {...summary} />}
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
        summary && !summary.failedName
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

/** How many videos were made before the one that could not be, and why. */
function Failure({ done, total, failedName, problem }: TitleSummary) {
  const { t } = useTranslation()
  const problemText = useFileProblemText()
  return (
    <Alert variant="error">
      <TriangleAlert aria-hidden />
      <AlertTitle>{t('autoThumbnail.batchDone', { done, total })}</AlertTitle>
      <AlertDescription className="wrap-anywhere">
        {t('autoThumbnail.batchStopped', { name: failedName })} {problemText(problem)}
      </AlertDescription>
    </Alert>
  )
}
