import { useTranslation } from 'react-i18next'
import { TargetHandle } from '../../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { JobEmpty } from '../../../kit/job/JobEmpty'
import { QueueBoard } from './queue/QueueBoard'
import { useQueueRows } from './queue/useQueueRows'

/** What is posted, what waits and until when, and what has failed. */
export function TikTokQueueNode() {
  const { t } = useTranslation()
  const { rows } = useQueueRows()
  return (
    <NodeFrame label={t('tiktokWorkflow.tabResults')} className="w-[560px]">
      <TargetHandle position="left" />
      <NodeCard className="h-[532px] overflow-hidden">
        {rows.length > 0 ? (
          <QueueBoard rows={rows} />
        ) : (
          <JobEmpty>{t('tiktok.uploader.queueEmpty')}</JobEmpty>
        )}
      </NodeCard>
    </NodeFrame>
  )
}
