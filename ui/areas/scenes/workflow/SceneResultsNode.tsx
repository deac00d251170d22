import { ArrowRight, TriangleAlert } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EDITED_VIDEOS_DIR, type ProjectFile } from '../../../../common/projects'
import { joinHostPath, onHostEvent } from '../../../client/ipcClient'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { LeadButton } from '../../../kit/canvas/LeadButton'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { baseName } from '../../../kit/format'
import { JobEmpty } from '../../../kit/job/JobEmpty'
import { JobFinished } from '../../../kit/job/JobFinished'
import { JobWorking } from '../../../kit/job/JobWorking'
import { useFileProblemText } from '../../../media/fileProblems'
import { LazyThumbnail } from '../../../media/LazyThumbnail'
import { MediaPreviewDialog } from '../../../media/MediaPreviewDialog'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useReveal } from '../../../media/useReveal'
import { useOpenProject } from '../../../project/activeProject'
import { DriveOffer } from '../../drive/DriveOffer'
import type { ExportFailure, SceneRun } from '../sceneVideo'
import { keptSecs, sum, useSceneWorkflow } from './sceneWorkflow'
import { sceneOf } from './useLeadTo'

/** How the export goes, and what has been saved. */
export function SceneResultsNode() {
  const { t } = useTranslation()
  const { state, clips } = useSceneWorkflow()
  const { run, splitting, summary } = state
  const [before] = useState(summary)
  return (
    <NodeFrame label={t('sceneWorkflow.tabResults')} className="w-[480px]">
      <TargetHandle position="left" />
      <NodeCard className="h-[480px] gap-3 p-4">
        {summary && summary.failures.length > 0 && <Failures failures={summary.failures} />}
        {splitting && run ? (
          <Working run={run} />
        ) : clips.length > 0 ? (
          <Finished clips={clips} isWatched={summary !== before} />
        ) : (
          !summary && <JobEmpty>{t('sceneWorkflow.resultsEmpty')}</JobEmpty>
        )}
      </NodeCard>
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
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

function Working({ run }: { run: SceneRun }) {
  const { t } = useTranslation()
  const { handleCancel } = useSceneWorkflow().actions
  const { videos, done, isCancelled } = run
  const secs = videos.map(keptSecs)
  const saved = sum(secs.slice(0, done)) + (secs[done] ?? 0) * useSavedShare(run)
  return (
    <JobWorking
      done={done}
      total={videos.length}
      unit={t('sceneWorkflow.videosDone')}
      step={baseName(videos[done]?.path ?? '')}
      percent={(saved / sum(secs)) * 100}
      cancel={t(isCancelled ? 'processing.cancelling' : 'sceneWorkflow.cancelExport')}
      isCancelling={isCancelled}
      onCancel={handleCancel}
    />
  )
}

/** How much of the video at hand is saved, from 0 to 1. */
function useSavedShare({ taskId }: SceneRun) {
  const [latest, setLatest] = useState({ task_id: '', percent: 0 })
  useEffect(
    () =>
      onHostEvent('ffmpeg:progress', (progress) => {
        if (progress.task_id === taskId) setLatest(progress)
      }),
    [taskId],
  )
  return latest.task_id === taskId ? latest.percent / 100 : 0
}

interface FinishedProps {
  clips: ProjectFile[]
  /** The user was here when the last ones were saved. */
  isWatched: boolean
}

function Finished({ clips, isWatched }: FinishedProps) {
  const { t } = useTranslation()
  const { summary } = useSceneWorkflow().state
  const { dir } = useOpenProject()
  const reveal = useReveal()
  const [previewed, setPreviewed] = useState<ProjectFile | null>(null)
  return (
    <>
      <JobFinished
        title={
          summary && summary.clips > 0
            ? t('editWorkflow.saveDone', { videos: summary.videos, clips: summary.clips })
            : t('editWorkflow.resultsTitle', { count: clips.length })
        }
        results={clips.map((clip) => ({
          id: clip.path,
          name: clip.name,
          picture: <LazyThumbnail path={clip.path} />,
          onOpen: () => setPreviewed(clip),
          onReveal: () => reveal(clip.path),
        }))}
        labels={{ open: t('mediaPool.play'), reveal: t('output.reveal') }}
        areNew={isWatched && summary?.isComplete}
      >
        <OpenFolderButton path={joinHostPath(dir, EDITED_VIDEOS_DIR)} />
        <LeadButton to="next" sceneOf={sceneOf}>
          {t('nextStep.tab')}
          <ArrowRight />
        </LeadButton>
        <DriveOffer paths={clips.map(({ path }) => path)} />
      </JobFinished>
      <MediaPreviewDialog file={previewed} onClose={() => setPreviewed(null)} />
    </>
  )
}
