import { queryOptions, useQuery } from '@tanstack/react-query'
import { createAtom, useAtom } from '@xstate/store-react'
import { type HostFailures, isFailure } from '../../common/errors'
import type { PublicModel } from '../../common/publicModels'
import {
  invokeCancelTask,
  invokeModelsFetch,
  invokeModelsState,
  onHostEvent,
} from '../client/ipcClient'
import { describeError, inBackground, logError } from '../client/logging'
import { queryClient } from '../client/queryClient'

export type ModelProblem = NonNullable<HostFailures['AssetDownloadFailed']>

interface Download {
  taskId: string
  /** From 0 to 1. */
  share: number
  /** Whether the model is there in the end. */
  end: Promise<boolean>
}

/** They go on while the user is on another screen. */
const downloads = createAtom<Partial<Record<PublicModel, Download>>>({})
/** Why the last one of a model ended without it. */
const problems = createAtom<Partial<Record<PublicModel, ModelProblem>>>({})

export const publicModelQuery = (model: PublicModel) =>
  queryOptions({
    queryKey: ['publicModel', model],
    queryFn: () => invokeModelsState(model),
    staleTime: 0, // files may be damaged or deleted meanwhile
  })

/** Whether a model can be used here, and how far its download is. Undefined until that is known. */
export function usePublicModel(model: PublicModel) {
  const { data } = useQuery(publicModelQuery(model), queryClient)
  const download = useAtom(downloads)[model]
  const problem = useAtom(problems)[model]
  return data && { ...data, share: download?.share ?? null, problem }
}

/** Answers whether the model is there in the end. Who asks meanwhile waits for the same download. */
export function fetchPublicModel(model: PublicModel): Promise<boolean> {
  const running = downloads.get()[model]
  if (running) return running.end
  const taskId = crypto.randomUUID()
  problems.set((all) => ({ ...all, [model]: undefined }))
  const end = fetch(model, taskId)
  downloads.set((all) => ({ ...all, [model]: { taskId, share: 0, end } }))
  return end
}

/** For who comes while it is on its way for something else: whether it is there in the end. */
export const awaitPublicModel = async (model: PublicModel): Promise<boolean> =>
  (await downloads.get()[model]?.end) ?? false

async function fetch(model: PublicModel, taskId: string) {
  const unsubscribe = onHostEvent('models:progress', (progress) => {
    if (progress.model !== model || progress.total === 0) return
    const share = Math.min(1, progress.received / progress.total)
    downloads.set((all) => {
      const download = all[model]
      return download ? { ...all, [model]: { ...download, share } } : all
    })
  })
  try {
    await invokeModelsFetch(model, taskId)
    return true
  } catch (error) {
    if (isFailure(error, 'CancelledError')) return false
    logError(`[models] ${model} did not come: ${describeError(error)}`)
    const reason = isFailure(error, 'AssetDownloadFailed') ? error.reason : undefined
    problems.set((all) => ({ ...all, [model]: reason ?? 'notSaved' }))
    return false
  } finally {
    unsubscribe()
    const refresh = (key: string) => queryClient.invalidateQueries({ queryKey: [key] })
    for (const key of ['voice-credits', 'sample-voices']) refresh(key)
    // Only then the download is over, or the model's offer would flash up once more.
    await Promise.all(['publicModel', 'knowsWords'].map(refresh))
    downloads.set((all) => ({ ...all, [model]: undefined }))
  }
}

export function cancelPublicModel(model: PublicModel): void {
  const download = downloads.get()[model]
  if (download) inBackground(invokeCancelTask(download.taskId))
}
