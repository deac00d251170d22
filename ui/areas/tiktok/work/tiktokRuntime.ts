/*
 * Asks the host whether there is a usable browser and turns the state of that query into one of
 * four kinds for the screens. A successful answer never goes stale, so `refresh` is the way to a
 * new one.
 */
import { queryOptions, type UseQueryResult, useQuery } from '@tanstack/react-query'
import type { TikTokRuntimeStatus } from '../../../../common/tiktok'
import { invokeShellOpenUrl, invokeTiktokRuntimeCheck } from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'

const CHROME_DOWNLOAD = 'https://www.google.com/chrome/'

export type TikTokRuntimeState =
  | { kind: 'loading' }
  | { kind: 'ready'; status: TikTokRuntimeStatus }
  | { kind: 'missing' }
  | { kind: 'failed' }

/** All screens share one answer, until the user asks for another. */
const runtimeQuery = queryOptions({
  queryKey: ['tiktok-runtime'],
  staleTime: Number.POSITIVE_INFINITY,
  gcTime: Number.POSITIVE_INFINITY,
  retry: false,
  async queryFn() {
    try {
      return await invokeTiktokRuntimeCheck()
    } catch (error) {
      logError(`[tiktok] the check for a browser failed: ${describeError(error)}`)
      reportError('tiktok_runtime_check_failed', error)
      // Thrown again so that the query ends as an error, which `stateOf` shows as `failed`.
      throw error
    }
  },
})

/** Whether there is a browser that can post to TikTok. */
export function useTikTokRuntime() {
  const query = useQuery(runtimeQuery)
  return {
    state: stateOf(query),
    refresh: () => void query.refetch(),
    openInstall: () => inBackground(invokeShellOpenUrl(CHROME_DOWNLOAD)),
  }
}

function stateOf(query: UseQueryResult<TikTokRuntimeStatus>): TikTokRuntimeState {
  // Must come first: during a refetch the query still holds its last result, which would otherwise
  // stay in view as if nothing were being checked.
  if (query.isFetching) return { kind: 'loading' }
  if (!query.isSuccess) return { kind: 'failed' }
  return query.data.ready ? { kind: 'ready', status: query.data } : { kind: 'missing' }
}
