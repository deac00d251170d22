import { type SyntheticEvent, useEffect, useState } from 'react'
import { invokeFsExists } from '../client/ipcClient'
import { mediaUrl } from '../kit/localFiles'
import { useFileProblemText } from './fileProblems'
import { useMediaTexts } from './mediaTexts'
import { needViewingCopy, useViewingCopy } from './viewingCopies'

/** Why a player has nothing to show. */
export interface VideoProblem {
  text: string
  /** How much is made of the copy that it waits for, from 0 to 100. */
  percent?: number
}

/**
 * A local video for a player, to whose element the `media` belong. Where the browser can't play it, a
 * small copy takes its place.
 */
export function useWatchableVideo(path: string) {
  const texts = useMediaTexts()
  const problemText = useFileProblemText()
  const [fault, setFault] = useState<'gone' | 'unplayable' | 'hopeless' | 'soundOnly' | null>(null)
  const needsCopy = fault === 'unplayable'
  useEffect(() => (needsCopy ? needViewingCopy(path) : undefined), [path, needsCopy])
  const copy = useViewingCopy(path)
  const file = needsCopy ? copy?.file : path
  // The file may be another one than a moment ago, and browsers play a known address from memory.
  const [openedAt] = useState(Date.now)

  async function findOut() {
    const isThere = await invokeFsExists(path).catch(() => false)
    if (!isThere) setFault('gone')
    else setFault(needsCopy && file ? 'hopeless' : 'unplayable')
  }

  function findProblem(): VideoProblem | null {
    if (fault === 'gone') return { text: problemText('FILE_GONE') ?? '' }
    if (fault === 'soundOnly') return { text: problemText('NO_PICTURE') ?? '' }
    if (fault === 'hopeless') return { text: texts.unplayable }
    if (file) return null
    if (copy?.failure) return { text: problemText(copy.failure) ?? texts.unplayable }
    return { text: texts.copying, percent: copy?.percent ?? 0 }
  }

  return {
    problem: findProblem(),
    media: {
      src: file && `${mediaUrl(file)}#${openedAt}`,
      onError: findOut,
      onLoadedMetadata({ currentTarget }: SyntheticEvent<HTMLVideoElement>) {
        if (currentTarget.videoWidth > 0) return
        // Of a picture that it can't decode, the browser plays the sound alone. A copy has all that there is.
        if (needsCopy) setFault('soundOnly')
        else findOut()
      },
    },
  }
}
