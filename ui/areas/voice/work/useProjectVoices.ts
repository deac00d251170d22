import { useQuery } from '@tanstack/react-query'
import { useSelector } from '@xstate/react'
import { useAtom } from '@xstate/store-react'
import { queryClient } from '../../../client/queryClient'
import { storedLanguage } from '../../../i18n/i18n'
import { knowsWordsQuery } from '../../../media/knowsWords'
import { useWork } from '../../../project/work'
import { ownVoicesQuery } from './ownVoices'
import { voiceCreditsQuery } from './voiceCredits'
import type { VoiceFlow } from './voiceFlow'
import { withAnswers } from './voiceState'
import { voiceWork } from './voiceWork'

/** The voices of the open project, and what can be done with them. */
export function useProjectVoices(): VoiceFlow {
  const { state, voiceRef, actions } = useWork(voiceWork)
  const own = useAtom(state)
  const making = useSelector(voiceRef, (snapshot) => snapshot)
  // The actions change what this client has, whichever is around the screen.
  const words = useQuery(knowsWordsQuery(own.refLanguage ?? storedLanguage()), queryClient)
  const credits = useQuery(voiceCreditsQuery, queryClient)
  const voices = useQuery(ownVoicesQuery, queryClient)
  const answers = {
    knowsWords: words.data,
    credits: credits.data,
    voices: voices.data,
    areVoicesMissing: voices.isLoadingError,
  }
  return { state: withAnswers(own, making, answers), actions }
}
