import { useState } from 'react'
import { invokeFsExists } from '../client/ipcClient'
import { useFileProblemText } from './fileProblems'
import { useMediaTexts } from './mediaTexts'

/** Why the local video in a player can't be shown; null as long as nothing speaks against it. */
export function useVideoProblem(path: string) {
  const texts = useMediaTexts()
  const problemText = useFileProblemText()
  const [problem, setProblem] = useState<string | null>(null)

  async function findOut() {
    const isThere = await invokeFsExists(path).catch(() => false)
    setProblem(isThere ? texts.unplayable : problemText('FILE_GONE'))
  }

  return {
    problem,
    onError: findOut,
    onLoadedMetadata({ currentTarget }: { currentTarget: HTMLVideoElement }) {
      // Of a picture that it can't decode, the browser plays the sound alone.
      if (currentTarget.videoWidth === 0) findOut()
    },
  }
}
