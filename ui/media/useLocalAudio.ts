import { createAtom, useAtom } from '@xstate/store-react'
import { useEffect, useState } from 'react'
import { toast } from 'sonner'
import type { FileProblem } from '../../common/media'
import { i18n, type Language } from '../i18n/i18n'
import { baseName } from '../kit/format'
import { mediaUrl } from '../kit/localFiles'
import { fileProblemText } from './fileProblems'
import { needViewingCopy, useViewingCopy, viewingCopies } from './viewingCopies'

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

/** Otherwise the player keeps its decoder, and its connection to the host. */
export function releaseFile(player: HTMLMediaElement) {
  player.pause()
  player.removeAttribute('src')
  player.load()
}

/** Plays what is at this address until it ends or fails. */
export function playAddress(url: string, end: () => void): HTMLAudioElement {
  const audio = new Audio(url)
  audio.addEventListener('ended', end)
  audio.addEventListener('error', end)
  audio.play().catch(end)
  return audio
}

/**
 * Plays the sound of a local file, also of a video. Where the browser can't, a copy takes its place as soon as it is
 * made; the user is told when there is none.
 */
export function playFile(path: string, end: () => void) {
  const audio = new Audio()
  let returnCopy = () => {}

  function play(file: string, onError: () => void) {
    audio.onerror = onError
    audio.src = mediaUrl(file)
    audio.play().catch(({ name }) => name === 'NotSupportedError' || end()) // that is an error of the file
  }
  function fail(problem?: FileProblem) {
    const name = baseName(path)
    const reason = fileProblemText(problem)
    toast.error(reason ? `${name}: ${reason}` : CANNOT_PLAY[i18n.language as Language](name))
    end()
  }
  function playCopy() {
    const giveBack = needViewingCopy(path)
    const subscription = viewingCopies.subscribe(look)
    returnCopy = () => {
      subscription.unsubscribe()
      giveBack()
    }
    function look() {
      const { file, failure } = viewingCopies.get().get(path) ?? {}
      if (!file && !failure) return
      subscription.unsubscribe()
      if (file) play(file, () => fail())
      else fail(failure === 'UNKNOWN' ? undefined : failure)
    }
    look()
  }

  audio.addEventListener('ended', end)
  play(path, playCopy)
  return {
    audio,
    release() {
      audio.onerror = null
      releaseFile(audio)
      returnCopy()
    },
  }
}

export function useLocalAudio(path: string) {
  const sound = useSound((end) => playFile(path, end).release)
  const copy = useViewingCopy(path)
  /** It begins as soon as there is a copy that the browser can play. */
  const isWaiting = sound.playing && copy !== undefined && !copy.file
  return { ...sound, isWaiting }
}
