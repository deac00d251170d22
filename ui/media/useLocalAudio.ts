import { createAtom, useAtom } from '@xstate/store-react'
import { useEffect, useState } from 'react'
import { mediaUrl } from '../kit/localFiles'

/** There is one sound at a time in the whole application. */
const nowPlaying = createAtom<HTMLAudioElement | null>(null)

function stop(audio: HTMLAudioElement) {
  audio.pause()
  // Otherwise it keeps its connection to the host.
  audio.removeAttribute('src')
  audio.load()
  nowPlaying.set((current) => (current === audio ? null : current))
}

function play(path: string) {
  const previous = nowPlaying.get()
  if (previous) stop(previous)
  const audio = new Audio(mediaUrl(path))
  const end = () => stop(audio)
  audio.addEventListener('ended', end)
  audio.addEventListener('error', end)
  nowPlaying.set(audio)
  audio.play().catch(end)
  return audio
}

/** Plays a local file until it ends, something else is played or the control goes away. */
export function useLocalAudio(path: string) {
  const [own, setOwn] = useState<HTMLAudioElement | null>(null)
  const playing = useAtom(nowPlaying, (audio) => audio !== null && audio === own)
  useEffect(
    () => () => {
      if (own) stop(own)
    },
    [own],
  )
  return {
    playing,
    toggle: () => (playing && own ? stop(own) : setOwn(play(path))),
  }
}
