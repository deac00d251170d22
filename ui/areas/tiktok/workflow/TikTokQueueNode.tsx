/*
 * Draws the last step of the canvas, which has a handle for what comes in but none that leads on.
 * The rows come from useQueueRows and go to the board as they are; without rows, a hint takes the
 * board's place.
 */
import { useTranslation } from 'react-i18next'
import { TargetHandle } from '../../../kit/canvas/handles'
import { CANVAS_COLUMN } from '../../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { JobEmpty } from '../../../kit/job/JobEmpty'
import { QueueBoard } from './queue/QueueBoard'
import { useQueueRows } from './queue/useQueueRows'

/** What is posted, what waits and until when, and what has failed. */
export function TikTokQueueNode() {
  const { t } = useTranslation()
  const { rows } = useQueueRows()
  // Serves as both the label and the step title, since this step has no numbered text as the
  // others do.
  const title = t('tiktokWorkflow.tabResults')
  return (
    <NodeFrame label={title} step={{ title }}>
      <TargetHandle position="left" />
      <NodeCard className={`overflow-hidden ${CANVAS_COLUMN}`}>
        {rows.length > 0 ? (
          <QueueBoard rows={rows} />
        ) : (
          <JobEmpty>{t('tiktok.uploader.queueEmpty')}</JobEmpty>
        )}
      </NodeCard>
    </NodeFrame>
  )
}
