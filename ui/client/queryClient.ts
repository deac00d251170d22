import { QueryClient } from '@tanstack/react-query'

// By default the library holds requests back while the computer is offline, also those to the host.
const networkMode = 'always'

export const queryClient = new QueryClient({
  defaultOptions: {
    queries: { staleTime: 60_000, retry: 1, networkMode, refetchOnReconnect: true },
    mutations: { networkMode },
  },
})

/** For queries that load again whenever they are shown or the window regains focus. */
export const freshQueryOptions = { staleTime: 0, refetchOnWindowFocus: true }

/** Run after each sign-in, so that nothing of an earlier user is shown. */
export function resetQueryCache(): void {
  queryClient.removeQueries()
}
