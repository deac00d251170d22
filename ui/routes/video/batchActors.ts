import { fromPromise } from 'xstate'
import type { SectionDurations } from '../../../common/media'
import { invokeEstimateMaxVideos } from '../../app/client/ipcClient'
import { listenIpc } from '../../app/client/listenIpc'
import { taggedErrorClass } from '../../app/client/taggedError'

/** A text that a machine hands on as data; the screen that shows it translates it. */
export interface MessageDescriptor {
  key: string
  params?: Record<string, string | number>
}

export class BatchError extends taggedErrorClass('BatchError')<MessageDescriptor> {}

interface EstimateInput {
  storageBaseDir: string
  tolerance: number
  sectionDurations: SectionDurations
}

/** How many videos the pools allow, and why not more. */
export const estimateMax = fromPromise(async ({ input }: { input: EstimateInput }) => {
  const { storageBaseDir, tolerance, sectionDurations } = input
  const estimate = await invokeEstimateMaxVideos(storageBaseDir, tolerance, sectionDurations)
  return { max: estimate.max_video, reason: estimate.stop_reason }
})

export const normalizeBatchProgress = listenIpc('ffmpeg:normalize-batch-progress', (payload) => ({
  type: 'NORMALIZE_ITEM_DONE',
  payload,
}))
