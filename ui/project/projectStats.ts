import { queryOptions } from '@tanstack/react-query'
import { invokeGetProjectsStats } from '../client/ipcClient'
import { freshQueryOptions } from '../client/queryClient'

/** How much each project has made. Whoever comes back from one has just made something there. */
export const projectStatsQuery = queryOptions({
  queryKey: ['project-stats'],
  queryFn: invokeGetProjectsStats,
  ...freshQueryOptions,
})
