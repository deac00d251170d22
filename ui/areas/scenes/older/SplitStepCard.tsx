/*
 * Starts the export of scenes and shows how it goes and how it ended. `planScenes` divides the
 * videos into those still due and those already done, and each group has its own button, which
 * sends the paths of that group to the store. During a run the progress takes the place of the
 * buttons; the summary, once there is one, stands above them.
 */
import { Scissors } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { ExportFailures } from '../../../project/exportWorkflow/ExportFailures'
import { ExportProgress } from '../../../project/exportWorkflow/ExportProgress'
import { isAllDone } from '../../../project/exportWorkflow/exportPlan'
import { useSceneDetectorStore } from '../work/sceneWork'
import { keptSecs, planScenes } from '../workflow/sceneWorkflow'
import { StepCard } from './StepCard'

/** Saves the scenes of all videos that are new or have changed. */
export function SplitStepCard({ step }: { step: number }) {
  const { t } = useTranslation()
  const { state, actions } = useSceneDetectorStore()
  const { run, summary, videos } = state
  const plan = planScenes(state)
  // Serves both buttons. Just the paths are passed on, so the store looks up the videos itself.
  const split = (chosen: { path: string }[]) =>
    actions.handleExportOnly(chosen.map(({ path }) => path))
  // Failures and the count of saved clips are tested separately, so after a partly failed export
  // both are shown. The lengths passed to the progress are in the order of `run.videos`. The note
  // that detection is needed also appears with no videos, as `every` is true for an empty list; a
  // video with an empty list of cuts is enough to hide it.
  return (
    <StepCard
      step={step}
      title={t('sceneDetector.splitTitle')}
      hint={t('sceneDetector.outputDirHint')}
    >
      {summary && summary.failures.length > 0 && <ExportFailures failures={summary.failures} />}
      {summary && summary.files > 0 && (
        <p role="status" className="rounded-lg bg-muted px-3 py-2 text-sm">
          {t('sceneDetector.splitBatchDone', { videos: summary.done, clips: summary.files })}
        </p>
      )}
      {run ? (
        <ExportProgress
          run={run}
          secs={run.videos.map(keptSecs)}
          unit={t('sceneDetector.clipsDone', { count: run.files.total })}
          onCancel={actions.handleCancel}
        />
      ) : (
        <div className="flex gap-2">
          <Button className="grow" disabled={plan.due.length === 0} onClick={() => split(plan.due)}>
            <Scissors />
            {t('sceneDetector.splitAction')}
          </Button>
          {plan.done.length > 0 && (
            <Button variant="outline" onClick={() => split(plan.done)}>
              {t('exportWorkflow.again', { count: plan.done.length })}
            </Button>
          )}
        </div>
      )}
      {!run && isAllDone(plan) && (
        <p className="text-muted-foreground text-sm">
          {t('exportWorkflow.allDone', { count: plan.done.length })}
        </p>
      )}
      {!run && videos.every(({ cuts }) => !cuts) && (
        <p className="text-muted-foreground text-sm">{t('sceneDetector.splitNeedsDetect')}</p>
      )}
    </StepCard>
  )
}
