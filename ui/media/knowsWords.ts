import { queryOptions, useQuery } from '@tanstack/react-query'
import type { SttLanguage } from '../../common/speech'
import { invokeSttKnowsWords } from '../client/ipcClient'
import { queryClient } from '../client/queryClient'

/** Whether this computer can write down what is said. */
export const knowsWordsQuery = (language: SttLanguage) =>
  queryOptions({
    queryKey: ['knowsWords', language],
    queryFn: () => invokeSttKnowsWords(language),
    staleTime: 0, // the model may have come, or have failed
  })

/** The same for subtitles; undefined until it is known. */
export const useKnowsWords = () => useQuery(knowsWordsQuery('vi'), queryClient).data

/** For when listening has failed: a model that doesn't work is given up. */
export const askAgainForWords = () => queryClient.invalidateQueries({ queryKey: ['knowsWords'] })
