import { queryOptions } from '@tanstack/react-query'
import { freshQueryOptions } from '../../../client/queryClient'
import { fetchVoiceCredits } from './voiceClient'

/** What the user may still have read. It is asked for again with every voice that ends. */
export const voiceCreditsQuery = queryOptions({
  queryKey: ['voice-credits'],
  async queryFn() {
    const answer = await fetchVoiceCredits()
    if (answer instanceof Error) throw answer
    return answer
  },
  ...freshQueryOptions,
})
