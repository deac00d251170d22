import { useQuery } from '@tanstack/react-query'
import { queryClient } from '../../../client/queryClient'
import { publicModelQuery } from '../../../media/publicModels'
import { fetchVoiceTemplates } from '../work/voiceClient'

/** The service's own voices. They are asked for once, and when others speak from then on. */
export function useSampleVoices() {
  const { data, isFetching, refetch } = useQuery({
    queryKey: ['sample-voices'],
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: Number.POSITIVE_INFINITY,
    async queryFn() {
      const answer = await fetchVoiceTemplates()
      queryClient.invalidateQueries(publicModelQuery('voices')) // the first samples show whether it works
      if (answer instanceof Error) throw answer
      return answer.templates
    },
  })
  const status = isFetching ? 'loading' : data ? 'ready' : 'error'
  return { status, templates: data ?? [], reload: refetch } as const
}
