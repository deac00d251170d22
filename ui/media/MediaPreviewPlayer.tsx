import { FileX } from 'lucide-react'
import { DialogNotice } from '../kit/overlays/Dialog'
import { useFreshMediaUrl } from './useFreshMediaUrl'
import { releaseFile, stopSound } from './useLocalAudio'
import { useVideoProblem } from './useVideoProblem'

/** Plays a local video at once, or says why it can't be played. */
export function MediaPreviewPlayer({ path }: { path: string }) {
  const { problem, ...events } = useVideoProblem(path)
  const src = useFreshMediaUrl(path)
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
      src={src}
      controls
      autoPlay
      onPlay={stopSound}
      {...events}
    >
      <track kind="captions" />
    </video>
  )
}

const releaseWhenGone = (video: HTMLVideoElement) => () => releaseFile(video)
