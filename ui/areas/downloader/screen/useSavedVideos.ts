import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useWork } from '../../../project/work'
import { downloadWork } from '../work/downloadWork'
import { listSavedVideos } from '../work/savedVideos'

/**
 * The ids of the videos in a folder. It is looked at again when a download ends, and when the user comes back from
 * another program, where they may have deleted some.
 */
export function useSavedVideos(folder: string): ReadonlySet<string> {
  const { jobs } = useWork(downloadWork)
  const { data, refetch } = useQuery({
    queryKey: ['tiktok-saved-videos', folder],
    queryFn: () => listSavedVideos(folder),
    staleTime: 0,
  })
  useEffect(() => {
    const look = () => void refetch()
    const watching = jobs.subscribe(look)
    addEventListener('focus', look)
    return () => {
      watching.unsubscribe()
      removeEventListener('focus', look)
    }
  }, [jobs, refetch])
  return new Set(data)
}
