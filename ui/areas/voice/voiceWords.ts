import { useAtom } from '@xstate/store-react'
import { useMemo } from 'react'
import { keptVoices } from './work/keptVoices'
import { voiceFileName } from './work/voiceJob'

/** What the project's voices say, by the names of their files: these tell nobody anything. */
export function useVoiceWords(projectId: string): ReadonlyMap<string, string> {
  const { jobs } = useAtom(keptVoices(projectId).list)
  return useMemo(
    () => new Map(jobs.flatMap(({ id, text }) => (text ? [[voiceFileName(id), text]] : []))),
    [jobs],
  )
}
