import { useQuery } from '@tanstack/react-query'
import { fetchVoiceTemplates } from '../work/voiceClient'

/** The service's own voices. They are asked for once. */
export function useSampleVoices() {
  const { data, isFetching, refetch } = useQuery({
    queryKey: ['sample-voices'],
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: Number.POSITIVE_INFINITY,
    async queryFn() {
      const answer = await fetchVoiceTemplates()
      if (answer instanceof Error) throw answer
      return answer.templates
    },
  })
  const status = data ? 'ready' : isFetching ? 'loading' : 'error'
  return { status, templates: data ?? [], reload: refetch } as const
}
