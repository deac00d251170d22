import { FileX } from 'lucide-react'
import { useState } from 'react'
import { invokeFsExists } from '../client/ipcClient'
import { mediaUrl } from '../kit/localFiles'
import { DialogNotice } from '../kit/overlays/Dialog'
import { useFileProblemText } from './fileProblems'
import { useMediaTexts } from './mediaTexts'
import { releaseFile, stopSound } from './useLocalAudio'

/** Plays a local video at once, or says why it can't be played. */
export function MediaPreviewPlayer({ path }: { path: string }) {
  const texts = useMediaTexts()
  const problemText = useFileProblemText()
  const [problem, setProblem] = useState<string | null>(null)

  async function explain() {
    const isThere = await invokeFsExists(path).catch(() => false)
    setProblem(isThere ? texts.unplayable : problemText('FILE_GONE'))
  }

  if (problem) {
    return (
      <DialogNotice className="max-w-96">
        <FileX aria-hidden className="size-8" />
        {problem}
      </DialogNotice>
    )
  }
  return (
    <video
      ref={releaseWhenGone}
      className="mx-auto min-h-40 max-h-[75vh] max-w-full rounded-lg bg-black"
      src={mediaUrl(path)}
      controls
      autoPlay
      onPlay={stopSound}
      onError={explain}
      onLoadedMetadata={({ currentTarget }) => {
        // Of a picture that it can't decode, the browser plays the sound alone.
        if (currentTarget.videoWidth === 0) explain()
      }}
    >
      <track kind="captions" />
    </video>
  )
}

const releaseWhenGone = (video: HTMLVideoElement) => () => releaseFile(video)
