import { queryOptions, useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { freshQueryOptions } from '../../../client/queryClient'
import { fetchVoiceCredits } from './voiceClient'
import { isActiveVoiceJob, readVoiceJobs, subscribeVoiceJobs } from './voiceJobs'

export const voiceCreditsQuery = queryOptions({
  queryKey: ['voice-credits'],
  async queryFn() {
    const answer = await fetchVoiceCredits()
    if (answer instanceof Error) throw answer
    return answer
  },
  ...freshQueryOptions,
})

/** What the user may still have read, as last known. It is asked for again with every voice that ends. */
export function useVoiceCredits(projectId: string) {
  const { data, refetch } = useQuery(voiceCreditsQuery)
  useEffect(() => {
    const countActive = () => readVoiceJobs(projectId).filter(isActiveVoiceJob).length
    let active = countActive()
    return subscribeVoiceJobs(projectId, () => {
      const before = active
      active = countActive()
      if (active < before) refetch()
    })
  }, [projectId, refetch])
  return data
}
