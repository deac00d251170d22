import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EDITED_VIDEOS_DIR } from '../../../../common/projects'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { useFileProblemText } from '../../../media/fileProblems'
import { ExportProgress } from '../../../project/exportWorkflow/ExportProgress'
import { useExportWorkflow } from '../../../project/exportWorkflow/exportWorkflow'
import { ResultsNode } from '../../../project/exportWorkflow/ResultsNode'
import { DriveOffer } from '../../drive/DriveOffer'
import type { ExportFailure } from '../work/sceneVideo'
import { keptSecs, useSceneWorkflow } from './sceneWorkflow'

/** How the export goes, and what has been saved. */
export function SceneResultsNode() {
  const { t } = useTranslation()
  const { files } = useExportWorkflow()
  const { state, actions } = useSceneWorkflow()
  const { run, summary } = state
  return (
    <ResultsNode
      summary={summary}
      isComplete={summary?.isComplete === true}
      failure={summary && summary.failures.length > 0 && <Failures failures={summary.failures} />}
      progress={
        run && (
          <ExportProgress
            run={run}
            secs={run.videos.map(keptSecs)}
            onCancel={actions.handleCancel}
          />
        )
      }
      title={
        summary && summary.clips > 0
          ? t('editWorkflow.saveDone', { videos: summary.videos, clips: summary.clips })
          : t('editWorkflow.resultsTitle', { count: files.length })
      }
      folder={EDITED_VIDEOS_DIR}
    >
      <DriveOffer paths={files.map(({ path }) => path)} />
    </ResultsNode>
  )
}

/** Names each video of which something is missing, and why. */
function Failures({ failures }: { failures: ExportFailure[] }) {
  const { t } = useTranslation()
  const problemText = useFileProblemText()
  return (
    <Alert variant="error" className={`max-h-44 shrink-0 ${CANVAS_LIST}`}>
      <TriangleAlert aria-hidden />
      <AlertTitle>{t('sceneWorkflow.notSaved')}</AlertTitle>
      <AlertDescription>
        <ul className="grid gap-1">
          {failures.map(({ name, clips, problem }) => (
            <li key={name} className="wrap-anywhere">
              <strong className="font-medium text-foreground">{name}</strong>:{' '}
              {clips && `${t('sceneDetector.splitPartial', clips)}. `}
              {problemText(problem) ?? (clips ? '' : t('sceneDetector.error'))}
            </li>
          ))}
        </ul>
      </AlertDescription>
    </Alert>
  )
}
