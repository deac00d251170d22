import { useQuery } from '@tanstack/react-query'
import { invokeTiktokJobsList, invokeTiktokPlanList } from '../../client/ipcClient'
import { isFinished } from './work/jobList'

interface WaitingVideo {
  projectId: string
  profileId: string
}

async function listWaiting(): Promise<WaitingVideo[]> {
  const [plan, jobs] = await Promise.all([invokeTiktokPlanList({}), invokeTiktokJobsList()])
  const queued = Object.entries(jobs).flatMap(([projectId, ofProject]) =>
    ofProject.filter((job) => !isFinished(job)).map(({ profileId }) => ({ projectId, profileId })),
  )
  return [...queued, ...plan]
}

/** For a question to the user that is open: whether such videos are still to be posted, today or later. */
export const useVideosWait = (
  isOpen: boolean,
  isMeant: (video: WaitingVideo) => boolean,
): boolean =>
  useQuery({
    queryKey: ['tiktok-waiting'],
    queryFn: listWaiting,
    enabled: isOpen,
    staleTime: 0,
  }).data?.some(isMeant) ?? false
