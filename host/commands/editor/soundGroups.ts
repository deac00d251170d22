import { Array as Arr } from 'effect'
import { DEFAULT_SAMPLE_RATE } from '../../../common/media'
import { type Sound, sampleAt } from './audioChain'

/** Sounds that are mixed to a file of their own first. */
export interface SoundGroup {
  sounds: Sound[]
  secs: number
  /** The file, as one sound in their place on the timeline. */
  asSound: (path: string) => Sound
}

/** For each file, FFmpeg keeps some MB until it ends, and silence for the time before it. */
const SOUNDS_AT_ONCE = 30

/** Puts sounds together that are near each other, and all give way or none. Few need no groups. */
export function groupSounds(sounds: Sound[]): SoundGroup[] {
  if (sounds.length <= SOUNDS_AT_ONCE) return []
  const inOrder = sounds.toSorted((one, other) => one.clip.start_sec - other.clip.start_sec)
  return [false, true]
    .map((duck) => inOrder.filter(({ clip }) => Boolean(clip.audio.duck) === duck))
    .flatMap((alike) => Arr.chunksOf(alike, SOUNDS_AT_ONCE))
    .map(groupOf)
}

function groupOf(sounds: Sound[]): SoundGroup {
  const clips = sounds.map(({ clip }) => clip)
  const start_sec = sampleAt(Math.min(...clips.map((clip) => clip.start_sec))) / DEFAULT_SAMPLE_RATE
  const secs = Math.max(...clips.map((clip) => clip.start_sec + clip.duration_sec)) - start_sec
  return {
    sounds: sounds.map(({ clip, ...sound }) => {
      return { ...sound, clip: { ...clip, start_sec: clip.start_sec - start_sec } }
    }),
    secs,
    asSound: (input_path) => ({
      clip: {
        kind: 'audio',
        input_path,
        in_sec: 0,
        start_sec,
        duration_sec: secs,
        speed: 1,
        fade_in_sec: 0,
        fade_out_sec: 0,
        audio: { duck: clips[0]?.audio.duck },
      },
      track: 0,
      channels: 2,
    }),
  }
}
