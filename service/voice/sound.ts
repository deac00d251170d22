import { wavFile } from '../../common/sound'
import type { Speech } from '../../common/speaker'

const HUM_RATE = 16_000
const LETTERS_PER_SEC = 16
const LOUDNESS = 0.2

/** Takes the place of speech where nothing can speak: a WAV file with one tone, as long as the text. */
export function hum({ text, speed, voice }: Speech) {
  // Whole periods fill a second, so that it can follow itself.
  const wave = (_: number, at: number) =>
    LOUDNESS * Math.sin((2 * Math.PI * Math.round(voice.pitchHz) * at) / HUM_RATE)
  const second = new Float32Array(HUM_RATE).map(wave)
  const secs = text.length / LETTERS_PER_SEC / speed
  const parts = Array.from({ length: Math.ceil(secs) }, (_, start) =>
    second.subarray(0, Math.ceil((secs - start) * HUM_RATE)),
  )
  return wavFile(parts, HUM_RATE)
}
