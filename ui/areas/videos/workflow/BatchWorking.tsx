/*
 * Shows the running batch as finished videos out of a total, with a button that asks the batch to
 * stop. The numbers come from the batch's context, the remaining progress details from a hook.
 */
import { useTranslation } from 'react-i18next'
import { JobWorking } from '../../../kit/job/JobWorking'
import { useProgress } from './useProgress'
import { useBatch, useVideoWorkflow } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/** How far the batch is, and the way to end it. */
export function BatchWorking({ onCancel }: { onCancel?(): void }) {
  const { t } = useTranslation()
  const { batchRef } = useVideoWorkflow()
  const isCancelling = useBatch(({ context }) => context.cancelRequested)
  const done = useBatch(({ context }) => context.completedCount)
  // Until there is a plan, the requested count stands in: 10 requested but 8 planned changes the
  // total from 10 to 8.
  const total = useBatch(({ context }) => context.plan?.specs.length ?? context.requested.count)
  const progress = useProgress()
  const texts = useVideoWorkflowTexts()
  return (
    <JobWorking
      done={done}
      total={total}
      unit={texts.videosDone(total)}
      {...progress}
      cancel={t(isCancelling ? 'processing.cancelling' : 'processing.cancelGeneration')}
      isCancelling={isCancelling}
      onCancel={() => {
        // This only asks; the label follows `cancelRequested` in the batch's context.
        batchRef.send({ type: 'CANCEL_BATCH' })
        onCancel?.()
      }}
    />
  )
}
