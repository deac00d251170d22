import { useTranslation } from 'react-i18next'
import { baseName } from '../../kit/format'
import { JobWorking } from '../../kit/job/JobWorking'
import { useTaskShare } from '../../media/useTaskShare'
import type { ExportRun } from './videoExport'

interface ExportProgressProps {
  run: ExportRun
  /** How much there is to export of each video. */
  secs: number[]
  /** What is counted, where the user doesn't know the files as videos. */
  unit?: string
  onCancel(): void
}

/** Videos are exported one after the other. */
export function ExportProgress({ run, secs, unit, onCancel }: ExportProgressProps) {
  const { t } = useTranslation()
  const { videos, done, files, taskId, isCancelled } = run
  const exported = sum(secs.slice(0, done)) + (secs[done] ?? 0) * useTaskShare(taskId)
  return (
    <JobWorking
      done={files.done}
      total={files.total}
      unit={unit ?? t('exportWorkflow.videosDone', { count: files.total })}
      step={baseName(videos[done]?.path ?? '')}
      percent={(exported / sum(secs)) * 100}
      cancel={t(isCancelled ? 'processing.cancelling' : 'exportWorkflow.cancel')}
      isCancelling={isCancelled}
      onCancel={onCancel}
    />
  )
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
