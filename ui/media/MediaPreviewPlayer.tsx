import { FileX } from 'lucide-react'
import { type SyntheticEvent, useState } from 'react'
import { invokeFsExists } from '../app/client/ipcClient'
import { mediaUrl } from '../kit/localFiles'
import { useFileProblemText } from './fileProblems'
import type { MediaKind } from './mediaFiles'
import { useMediaTexts } from './mediaTexts'
import { stopSound } from './useLocalAudio'

interface MediaPreviewPlayerProps {
  path: string
  type: MediaKind
}

/** Plays a local file at once, or says why it can't be played. */
export function MediaPreviewPlayer({ path, type }: MediaPreviewPlayerProps) {
  const texts = useMediaTexts()
  const problemText = useFileProblemText()
  const [problem, setProblem] = useState<string | null>(null)

  async function explain() {
    const isThere = await invokeFsExists(path).catch(() => false)
    setProblem(isThere ? texts[`unplayable_${type}`] : problemText('FILE_GONE'))
  }

  if (problem) {
    return (
      <p className="flex max-w-96 flex-col items-center gap-3 py-6 text-center text-muted-foreground text-sm">
        <FileX aria-hidden className="size-8" />
        {problem}
      </p>
    )
  }
  const player = {
    ref: releaseWhenGone,
    src: mediaUrl(path),
    controls: true,
    autoPlay: true,
    onPlay: stopSound,
    onError: explain,
    children: <track kind="captions" />,
  }
  if (type === 'audio') return <audio className="w-full" {...player} />
  return (
    <video
      className="mx-auto min-h-40 max-h-[75vh] max-w-full rounded-lg bg-black"
      onLoadedMetadata={({ currentTarget }: SyntheticEvent<HTMLVideoElement>) => {
        // Of a picture that it can't decode, the browser plays the sound alone.
        if (currentTarget.videoWidth === 0) explain()
      }}
      {...player}
    />
  )
}

/** Otherwise the element keeps its decoder, and its connection to the host. */
const releaseWhenGone = (player: HTMLMediaElement | null) => () => {
  player?.removeAttribute('src')
  player?.load()
}
