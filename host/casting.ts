import type { SpokenVoice } from '../common/speaker'
import { SAMPLE_VOICES, sampleVoice } from '../common/spokenVoices'

interface ModelSpeaker {
  /** Its number in the model. */
  id: number
  isFemale: boolean
  pitchHz: number
}

/** The first ones are women, the others men. */
const WOMEN = 5

/** No man speaks higher, and boys are spoken by women. */
const HIGHEST_MALE_HZ = 200

/** Finds a speaker for any voice. Each sample voice has one of its own. */
export function castSpeakers(pitches: (number | null)[]) {
  const speakers = pitches.flatMap((pitchHz, id) =>
    pitchHz === null ? [] : [{ id, isFemale: id < WOMEN, pitchHz }],
  )
  const { ids } = nearestTo(SAMPLE_VOICES.map(sampleVoice), speakers)
  const ofSamples = new Map(SAMPLE_VOICES.map(({ id }, index) => [id, ids[index]]))
  return (voice: SpokenVoice) =>
    ofSamples.get(voice.sample ?? '') ?? nearestTo([voice], speakers).ids[0] ?? 0
}

interface Cast {
  /** Of all together. It grows with the square, so that a higher voice never gets the lower speaker. */
  distance: number
  /** Of the speakers, in the order of the voices. */
  ids: number[]
}

/** Speakers that are as near to the voices as can be, no two the same. */
function nearestTo([voice, ...others]: SpokenVoice[], speakers: ModelSpeaker[]): Cast {
  if (!voice) return { distance: 0, ids: [] }
  const byWoman = voice.isFemale || voice.pitchHz > HIGHEST_MALE_HZ
  const alike = speakers.filter(({ isFemale }) => isFemale === byWoman)
  const casts = (alike.length > 0 ? alike : speakers).map((speaker): Cast => {
    const left = speakers.filter((other) => other !== speaker)
    const { distance, ids } = nearestTo(others, left)
    const octaves = Math.log2(speaker.pitchHz / voice.pitchHz)
    return { distance: octaves ** 2 + distance, ids: [speaker.id, ...ids] }
  })
  return casts.reduce((best, cast) => (cast.distance < best.distance ? cast : best))
}
