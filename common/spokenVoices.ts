/*
 * Turns a comma-separated description into a pitch in hertz: sex and age choose a base, and a
 * pitch word scales it. The sample voices go through the same parser, so their `instruct` texts
 * have to use the words that are keys here.
 */
import type { SpokenVoice } from './speaker'

/** How high they speak, in hertz. */
const FEMALE = { child: 280, teenager: 235, 'young adult': 220, 'middle-aged': 210, elderly: 200 }
const MALE = { child: 260, teenager: 140, 'young adult': 120, 'middle-aged': 105, elderly: 95 }

const PITCHES = {
  'very low pitch': 0.85,
  'low pitch': 0.92,
  'moderate pitch': 1,
  'high pitch': 1.15,
  'very high pitch': 1.33,
}

/** A voice by its description, such as "Female, Elderly, Low Pitch". */
export function designedVoice(instruct: string): SpokenVoice {
  const words = instruct.toLowerCase().split(/\s*,\s*/)
  // The first match in the record's order wins, not in that of the text; unknown words are
  // ignored.
  const find = <Word extends string>(known: Record<Word, number>, usual: NoInfer<Word>) =>
    (Object.keys(known) as Word[]).find((word) => words.includes(word)) ?? usual

  // Whole words are compared, so `female` doesn't count as `male`, and a text with neither is
  // female.
  const isFemale = !words.includes('male')
  const age = find(FEMALE, 'young adult')
  const usualHz = (isFemale ? FEMALE : MALE)[age]
  // "Male, Middle-aged, Low Pitch" gives 105 × 0.92 = 96.6 Hz.
  const pitchHz = usualHz * PITCHES[find(PITCHES, 'moderate pitch')]
  return { isFemale, isOld: age === 'elderly', pitchHz }
}

/** For everybody. */
export const SAMPLE_VOICES = [
  { id: 'mai', name: 'Mai', instruct: 'Female, Young Adult' },
  { id: 'minh', name: 'Minh', instruct: 'Male, Young Adult' },
  { id: 'lan', name: 'Cô Lan', instruct: 'Female, Middle-aged' },
  { id: 'hung', name: 'Chú Hùng', instruct: 'Male, Middle-aged, Low Pitch' },
  { id: 'tu', name: 'Bà Tư', instruct: 'Female, Elderly' },
  { id: 'na', name: 'Bé Na', instruct: 'Female, Child' },
]

export type SampleVoice = (typeof SAMPLE_VOICES)[number]

export const sampleVoice = ({ id, instruct }: SampleVoice): SpokenVoice => ({
  ...designedVoice(instruct),
  sample: id,
})
