/*
 * Shows the step with the results of a batch, from its first phase to the finished videos. The
 * state of the batch picks the content: progress while it is busy, else the finished videos, else
 * an empty notice. Problems and a cancellation are told above this, so videos that were made stay
 * visible below them. The list of videos comes from the workflow and the phase from the batch,
 * which is why the title has to handle a list that lacks the last batch.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectFile } from '../../../../common/projects'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { CANVAS_COLUMN } from '../../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { JobEmpty } from '../../../kit/job/JobEmpty'
import { JobFinished, type JobResult } from '../../../kit/job/JobFinished'
import { LazyThumbnail } from '../../../media/LazyThumbnail'
import { MediaPreviewDialog } from '../../../media/MediaPreviewDialog'
import { useReveal } from '../../../media/useReveal'
import { FirstNextStep } from '../../../project/nextStep/NextStepButton'
import { useNews } from '../../../project/work'
import { DriveOffer } from '../../drive/DriveOffer'
import type { MadeVideos } from '../work/batchOutputs'
import { videoWork } from '../work/videoWork'
import { BatchProblem } from './BatchProblem'
import { BatchWorking } from './BatchWorking'
import { LeadButton } from './LeadButton'
import { useLeadTo } from './useLeadTo'
import {
  isBusy,
  isPreparing,
  isRendering,
  useBatch,
  useShownOutputs,
  useVideoWorkflow,
} from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/** How the batch goes, and what it has made. */
export function ResultsNode() {
  const { t } = useTranslation()
  // While this is null neither videos nor the empty notice appear; the notice needs a list that is
  // known to have no latest videos.
  const { made } = useVideoWorkflow()
  const busy = useBatch(isBusy)
  // Besides not being busy, the batch must have left idle before the button for a new one appears.
  const isIdle = useBatch((batch) => batch.matches({ run: 'idle' }))
  const error = useBatch(({ context }) => context.batchError)
  // Read here and not in Finished, which is not mounted while a batch is busy.
  const hasNews = useNews(videoWork)
  const leadTo = useLeadTo()
  const title = t('workflow.resultsTitle')
  // With no paths the offer to save to Drive is left out of the frame.
  const paths = useShownOutputs().map(({ path }) => path)
  return (
    <NodeFrame
      label={title}
      step={{ title }}
      actions={paths.length > 0 && <DriveOffer paths={paths} />}
    >
      <TargetHandle position="left" />
      <Announcement />
      <NodeCard className={`gap-3 p-4 ${CANVAS_COLUMN}`}>
        {error && <BatchProblem error={error} />}
        <CancelledNotice />
        {busy ? (
          <BatchWorking onCancel={() => leadTo('results')} />
        ) : made && made.latest.length > 0 ? (
          <Finished made={made} hasNews={hasNews} />
        ) : (
          made && <JobEmpty>{t('workflow.resultsEmpty')}</JobEmpty>
        )}
        {!busy && !isIdle && <NewBatchButton />}
      </NodeCard>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}

/** Tells a screen reader of each phase, and not of each step in it. The frame tells of the end. */
function Announcement() {
  // The selector returns a translation key, which stays the same throughout a phase, so progress
  // within it changes nothing in the status text.
  const { t } = useTranslation()
  const phase = useBatch((batch) => {
    if (isPreparing(batch)) return 'processing.normalizing'
    // Has to stand before the plain check for rendering, which is also true during a cancellation
    // and would hide it.
    if (batch.context.cancelRequested && isRendering(batch)) return 'processing.cancelling'
    return isRendering(batch) ? 'workflow.phaseRender' : null
  })
  return (
    <p role="status" className="sr-only">
      {phase && t(phase)}
    </p>
  )
}

function CancelledNotice() {
  const { t } = useTranslation()
  // Null means that nothing was cancelled, while 0 means cancelled before the first video was
  // done. Hence the comparison with null below: 0 still gets its notice.
  const made = useBatch((batch) =>
    batch.matches({ run: 'cancelled' }) ? batch.context.completedCount : null,
  )
  return made !== null && <p className="text-sm">{t('progress.cancelled', { count: made })}</p>
}

interface FinishedProps {
  made: MadeVideos
  /** They were finished since the user was here last, or before their eyes. */
  hasNews: boolean
}

/**
 * Lists the latest batch with the earlier ones behind it. The videos are marked as new just when
 * the run is complete, there is news and no error was recorded.
 */
function Finished({ made: { latest, earlier, lacksLast }, hasNews }: FinishedProps) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const reveal = useReveal()
  // A run may have left videos and an error too, and then these are not presented as a fresh
  // success.
  const hasFailed = useBatch(({ context }) => context.batchError !== null)
  const isComplete = useBatch((batch) => batch.matches({ run: 'complete' }))
  const isIdle = useBatch((batch) => batch.matches({ run: 'idle' }))
  const [previewed, setPreviewed] = useState<ProjectFile | null>(null)
  // The next step is offered the latest videos without the earlier ones, though the preview goes
  // through both.
  const paths = latest.map(({ path }) => path)
  // Serves both lists. The path is the id, as it tells apart files that share a name.
  const resultOf = (file: ProjectFile): JobResult => ({
    id: file.path,
    name: file.name,
    picture: <LazyThumbnail path={file.path} />,
    onOpen: () => setPreviewed(file),
    onReveal: () => reveal(file.path),
  })
  return (
    <>
      <JobFinished
        title={
          lacksLast && !isIdle // that batch has just ended before the user's eyes
            ? texts.earlierVideos(latest.length)
            : t('output.title', { count: latest.length })
        }
        results={latest.map(resultOf)}
        earlier={{ title: texts.earlierBatches(earlier.length), results: earlier.map(resultOf) }}
        labels={{ open: t('mediaPool.play'), reveal: t('output.reveal') }}
        areNew={isComplete && hasNews && !hasFailed}
        next={
          <FirstNextStep paths={paths} unit="video" workflow="video-workflow" isDue={isComplete} />
        }
      />
      <MediaPreviewDialog
        file={previewed}
        files={[...latest, ...earlier]}
        onClose={() => setPreviewed(null)}
      />
    </>
  )
}

/** Leads back to where videos are made. */
function NewBatchButton() {
  const { t } = useTranslation()
  const { batchRef } = useVideoWorkflow()
  // Handed to the button as onLead, so one press resets the batch and leads to the output step.
  const reset = () => batchRef.send({ type: 'RESET' })
  return (
    <LeadButton to="output" onLead={reset} className="mt-auto self-end">
      {t('processing.newBatch')}
    </LeadButton>
  )
}
