/*
 * Renders the results step, with the progress of a run, the saved files and an offer to take them
 * to Drive.
 */
import { useTranslation } from 'react-i18next'
import { useExportWorkflow } from '../../../project/exportWorkflow/exportWorkflow'
import { ResultsNode } from '../../../project/exportWorkflow/ResultsNode'
import { DriveOffer } from '../../drive/DriveOffer'
import { keptSecs, useSceneWorkflow } from './sceneWorkflow'

/** How the export goes, and what has been saved. */
export function SceneResultsNode() {
  const { t } = useTranslation()
  const { files } = useExportWorkflow()
  // The title speaks of the last export if that saved files and none are missing; otherwise it
  // counts the files there are.
  const { run, summary } = useSceneWorkflow().state
  return (
    <ResultsNode
      secs={run?.videos.map(keptSecs)}
      title={
        summary && summary.files > 0 && !summary.missing
          ? t('editWorkflow.saveDone', { videos: summary.done, clips: summary.files })
          : t('editWorkflow.resultsTitle', { count: files.length })
      }
    >
      <DriveOffer paths={files.map(({ path }) => path)} />
    </ResultsNode>
  )
}
