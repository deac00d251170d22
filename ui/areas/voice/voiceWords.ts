import { useAtom } from '@xstate/store-react'
import { useMemo } from 'react'
import { keptVoices } from './work/keptVoices'
import { type VoiceJob, voiceFileName } from './work/voiceJob'

/** What the project's voices say, by the names of their files: these tell nobody anything. */
export const voiceWords = (projectId: string): ReadonlyMap<string, string> =>
  wordsOf(keptVoices(projectId).list.get().jobs)

/** The same for a screen. */
export function useVoiceWords(projectId: string): ReadonlyMap<string, string> {
  const { jobs } = useAtom(keptVoices(projectId).list)
  return useMemo(() => wordsOf(jobs), [jobs])
}

const wordsOf = (jobs: VoiceJob[]) =>
  new Map(jobs.flatMap(({ id, text }) => (text ? [[voiceFileName(id), text]] : [])))
