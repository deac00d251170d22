import { useEffect, useRef } from 'react'
import type { AudioVolumes, MediaPools } from '../../../../common/videos'
import { type MediaKind, playedFile } from '../../../media/mediaFiles'
import { playFile, useSound } from '../../../media/useLocalAudio'
import { GENERATOR_SECTIONS } from './sections'

const MIX_PREVIEW_SECONDS = 15

/** The first video or voice-over that new videos can use. */
function firstPath(pools: MediaPools, kind: MediaKind) {
  const item = GENERATOR_SECTIONS.flatMap((section) => pools[section[kind]]).find(
    ({ isSelected, normalizeStatus }) => isSelected && normalizeStatus !== 'error',
  )
  return item && playedFile(item).path
}

/** Mixes as the host does for the finished videos. */
function playMix(sourcePath: string, voicePath: string, end: () => void) {
  const context = new AudioContext()
  const limiter = new DynamicsCompressorNode(context, { threshold: -1, knee: 0, ratio: 20 })
  limiter.connect(context.destination)
  const play = (path: string) => {
    const { audio, release } = playFile(path, end)
    const gain = new GainNode(context)
    context.createMediaElementSource(audio).connect(gain).connect(limiter)
    return { audio, release, gain: gain.gain }
  }

  const source = play(sourcePath)
  source.audio.loop = true // many clips last two seconds, and in a video others follow
  const voice = play(voicePath)
  const timer = setTimeout(end, MIX_PREVIEW_SECONDS * 1000)
  return {
    setVolumes(volumes: AudioVolumes) {
      source.gain.value = volumes.source
      voice.gain.value = volumes.voice
    },
    release() {
      clearTimeout(timer)
      source.release()
      voice.release()
      context.close()
    },
  }
}

/** Lets the user hear a clip's own sound together with a voice-over, at these volumes. */
export function useMixPreview(pools: MediaPools, volumes: AudioVolumes) {
  const mix = useRef<ReturnType<typeof playMix>>(null)
  const sourcePath = firstPath(pools, 'video')
  const voicePath = firstPath(pools, 'audio')
  const canPreview = Boolean(sourcePath && voicePath)
  const sound = useSound((end) => {
    const started = playMix(sourcePath ?? '', voicePath ?? '', end)
    started.setVolumes(volumes)
    mix.current = started
    return started.release
  })
  useEffect(() => mix.current?.setVolumes(volumes), [volumes])
  return { ...sound, canPreview }
}
