import { useEffect, useState } from 'react'
import { onHostEvent } from '../client/ipcClient'

/** How much of a task the host has done, from 0 to 1. */
export function useTaskShare(taskId: string): number {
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
