import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { onHostEvent } from '../../client/ipcClient'
import { baseName } from '../../kit/format'
import { JobWorking } from '../../kit/job/JobWorking'
import type { ExportRun } from './exportVideos'

interface ExportProgressProps {
  run: ExportRun
  /** How much there is to export of each video. */
  secs: number[]
  onCancel(): void
}

/** Videos are exported one after the other. */
export function ExportProgress({ run, secs, onCancel }: ExportProgressProps) {
  const { t } = useTranslation()
  const { videos, done, taskId, isCancelled } = run
  const exported = sum(secs.slice(0, done)) + (secs[done] ?? 0) * useExportedShare(taskId)
  return (
    <JobWorking
      done={done}
      total={videos.length}
      unit={t('exportWorkflow.videosDone')}
      step={baseName(videos[done]?.path ?? '')}
      percent={(exported / sum(secs)) * 100}
      cancel={t(isCancelled ? 'processing.cancelling' : 'exportWorkflow.cancel')}
      isCancelling={isCancelled}
      onCancel={onCancel}
    />
  )
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

/** How much of the video at hand is exported, from 0 to 1. */
function useExportedShare(taskId: string) {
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
