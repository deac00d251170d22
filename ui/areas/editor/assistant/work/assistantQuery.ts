import { queryOptions, useQuery } from '@tanstack/react-query'
import { aiAssistant } from '../../../../../common/assistant'
import { queryClient } from '../../../../client/queryClient'
import { answerOf, fetchService } from '../../../../online/serviceRequest'

const assistantQuery = queryOptions({
  queryKey: ['assistant'],
  queryFn: async () => answerOf(await fetchService('/server/ai/assistant'), aiAssistant),
  staleTime: Number.POSITIVE_INFINITY,
  retry: false, // another service may not know this question, but it has a language model
})

/** Whether the assistant has no language model, and can do simple things only. */
export const useIsAssistantSimple = () =>
  useQuery(assistantQuery, queryClient).data?.standIn ?? false
