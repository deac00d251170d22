import { createAtom, useAtom } from '@xstate/store-react'
import { useEffect, useState } from 'react'
import { toast } from 'sonner'
import { i18n, type Language } from '../i18n/i18n'
import { baseName } from '../kit/format'
import { mediaUrl } from '../kit/localFiles'

interface Sound {
  stop(): void
}

/** There is one sound at a time in the whole application. */
const nowPlaying = createAtom<Sound | null>(null)

export const stopSound = () => nowPlaying.get()?.stop()

/** Begins to play; gets the way to end the sound, and answers how to let go of what it uses. */
type StartSound = (end: () => void) => () => void

function play(start: StartSound): Sound {
  stopSound()
  const release = start(() => sound.stop())
  const sound: Sound = {
    stop() {
      if (nowPlaying.get() !== sound) return
      nowPlaying.set(null)
      release()
    },
  }
  nowPlaying.set(sound)
  return sound
}

/** A control's sound plays until it ends, something else is played or the control goes away. */
export function useSound(start: StartSound) {
  const [own, setOwn] = useState<Sound | null>(null)
  const playing = useAtom(nowPlaying, (sound) => sound !== null && sound === own)
  useEffect(() => () => own?.stop(), [own])
  return {
    playing,
    toggle: () => (playing ? own?.stop() : setOwn(play(start))),
  }
}

const CANNOT_PLAY: Record<Language, (name: string) => string> = {
  vi: (name) =>
    `Không nghe thử được "${name}". Nếu file vẫn còn trong thư mục, bạn vẫn dùng được nó để tạo video.`,
  en: (name) =>
    `"${name}" can't be played here. If the file is still in its folder, you can still make videos with it.`,
}

/** Plays what is at this address until it ends or fails. */
export function playAddress(url: string, end: () => void): HTMLAudioElement {
  const audio = new Audio(url)
  audio.addEventListener('ended', end)
  audio.addEventListener('error', end)
  audio.play().catch(end)
  return audio
}

/** Plays the sound of a local file, also of a video; tells the user when that fails. */
export function playFile(path: string, end: () => void): HTMLAudioElement {
  const audio = playAddress(mediaUrl(path), end)
  audio.addEventListener('error', () =>
    toast.error(CANNOT_PLAY[i18n.language as Language](baseName(path))),
  )
  return audio
}

/** Otherwise the player keeps its decoder, and its connection to the host. */
export function releaseFile(player: HTMLMediaElement) {
  player.pause()
  player.removeAttribute('src')
  player.load()
}

export const useLocalAudio = (path: string) =>
  useSound((end) => {
    const audio = playFile(path, end)
    return () => releaseFile(audio)
  })
