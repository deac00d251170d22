/*
 * Shows how a run went and offers its files for Drive. Run and summary come from the title
 * workflow, the files from the surrounding export workflow, so both contexts have to be there. A
 * video of unknown length counts as 1 second.
 */
import { useTranslation } from 'react-i18next'
import { freeformSnapshotSec } from '../../../../common/titles/freeformConfig'
import { useExportWorkflow } from '../../../project/exportWorkflow/exportWorkflow'
import { ResultsNode } from '../../../project/exportWorkflow/ResultsNode'
import { DriveOffer } from '../../drive/DriveOffer'
import { useTitleWorkflow } from './titleWorkflow'

/** How the export goes, and the videos with titles. */
export function TitleResultsNode() {
  const { t } = useTranslation()
  const { files } = useExportWorkflow()
  const { run, summary, sharedConfig } = useTitleWorkflow().state
  // Without a summary the spread adds no values, which is harmless to the title: it takes this
  // text only if the summary lists no failures.
  const made = t('autoThumbnail.batchDone', { ...summary })
  return (
    <ResultsNode
      secs={run?.videos.map(({ durationSec }) => durationSec ?? 1)}
      failureTexts={{
        title: made,
        stopped: (name) => t('autoThumbnail.batchStopped', { name }),
      }}
      title={
        summary?.failures.length === 0
          ? made
          : t('titleWorkflow.resultsTitle', { count: files.length })
      }
      moment={freeformSnapshotSec(sharedConfig)}
    >
      <DriveOffer paths={files.map(({ path }) => path)} />
    </ResultsNode>
  )
}
