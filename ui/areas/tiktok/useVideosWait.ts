import { useQuery } from '@tanstack/react-query'
import { listDrafted, listStarted, type WaitingVideo } from './waitingVideos'

/** For a question to the user that is open: whether such videos are still to be posted, today or later. */
export function useVideosWait(isOpen: boolean, isMeant: (video: WaitingVideo) => boolean): boolean {
  const fresh = { enabled: isOpen, staleTime: 0 }
  const started = useQuery({ queryKey: ['tiktok-started'], queryFn: listStarted, ...fresh })
  // The drafts lie in the projects, whose drives may be slow to answer.
  const drafted = useQuery({ queryKey: ['tiktok-drafted'], queryFn: listDrafted, ...fresh })
  return [started, drafted].some(({ data }) => data?.some(isMeant))
}
