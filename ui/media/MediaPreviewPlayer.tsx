import { releaseFile, stopSound } from './useLocalAudio'
import { useWatchableVideo } from './useWatchableVideo'
import { VideoProblemNotice } from './VideoProblemNotice'

/** Plays a local video at once, or says why it can't be played. */
export function MediaPreviewPlayer({ path }: { path: string }) {
  const { problem, media } = useWatchableVideo(path)
  if (problem) return <VideoProblemNotice problem={problem} className="max-w-96" />
  return (
    <video
      ref={releaseWhenGone}
      className="mx-auto min-h-40 max-h-[75vh] max-w-full rounded-lg bg-black"
      controls
      autoPlay
      onPlay={stopSound}
      {...media}
      onLoadedMetadata={(event) => {
        media.onLoadedMetadata(event)
        findLength(event.currentTarget)
      }}
    >
      <track kind="captions" />
    </video>
  )
}

const releaseWhenGone = (video: HTMLVideoElement) => () => releaseFile(video)

/** Recordings of browsers tell no length, and of those the player only learns it at their end. */
function findLength(video: HTMLVideoElement) {
  if (video.duration !== Number.POSITIVE_INFINITY) return
  const begin = () => {
    video.currentTime = 0
  }
  video.addEventListener('durationchange', begin, { once: true })
  video.currentTime = Number.MAX_SAFE_INTEGER
}
