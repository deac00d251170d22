import { useQuery } from '@tanstack/react-query'
import { invokeTiktokJobsList, invokeTiktokPlanList } from '../../client/ipcClient'
import { isFinished } from './work/jobList'

async function doVideosWait(projectId: string) {
  const [plan, jobs] = await Promise.all([
    invokeTiktokPlanList({ projectId }),
    invokeTiktokJobsList(),
  ])
  return plan.length > 0 || (jobs[projectId] ?? []).some((job) => !isFinished(job))
}

/** Whether a project has videos that are still to be posted, today or later. It is asked anew each time. */
export const useVideosWait = (projectId: string, isAsked: boolean): boolean =>
  useQuery({
    queryKey: ['tiktok-waiting', projectId],
    queryFn: () => doVideosWait(projectId),
    enabled: isAsked,
    staleTime: 0,
  }).data ?? false
