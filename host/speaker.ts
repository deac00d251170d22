import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Effect } from 'effect'
import type { Speak, Speech, SpokenVoice } from '../common/speaker'
import { runProgram } from './lib/programs/runProgram'
import { inScratchFolder } from './lib/scratch'

const PROGRAM = 'espeak-ng'

/** A boy speaks higher than the variants of men can. */
const HIGHEST_MALE_HZ = 160

/** The variants of a voice, and how high each speaks without a change, in hertz. */
const VARIANTS = {
  f2: { vi: 165, en: 200 },
  grandma: { vi: 140, en: 220 },
  m3: { vi: 90, en: 110 },
  grandpa: { vi: 90, en: 110 },
}

function variantFor({ isFemale, isOld, pitchHz }: SpokenVoice): keyof typeof VARIANTS {
  if (isFemale || pitchHz > HIGHEST_MALE_HZ) return isOld ? 'grandma' : 'f2'
  return isOld ? 'grandpa' : 'm3'
}

/** Of `-p`, which goes from 0 to 99. */
const USUAL_PITCH = 50
const STEPS_IN_OCTAVE = 58

/** Of `-s`, which shortens the pauses too, so that the double value takes less than half the time. */
const USUAL_WORDS_PER_MINUTE = 175
const PACE = 0.88

function argumentsFor({ language, voice, speed }: Speech) {
  const name = variantFor(voice)
  const pitch = USUAL_PITCH + STEPS_IN_OCTAVE * Math.log2(voice.pitchHz / VARIANTS[name][language])
  return [
    ...['-v', `${language === 'en' ? 'en-us' : language}+${name}`],
    ...['-p', String(Math.round(Math.min(99, Math.max(0, pitch))))],
    ...['-s', String(Math.round(USUAL_WORDS_PER_MINUTE * speed ** PACE))],
  ]
}

const speak: Speak = (speech, signal) => {
  const spoken = inScratchFolder(
    'speech',
    Effect.fnUntraced(function* (folder) {
      const file = join(folder, 'speech.wav')
      const args = [...argumentsFor(speech), '-b', '1', '--stdin', '-w', file]
      const { code, stderr } = yield* runProgram(PROGRAM, args, { input: speech.text })
      if (code !== 0) return yield* Effect.fail(new Error(`${PROGRAM} failed: ${stderr}`))
      return yield* Effect.promise(() => readFile(file))
    }),
  )
  return Effect.runPromise(spoken, { signal })
}

let search: Promise<Speak | null> | undefined

/** Answers what speaks with eSpeak NG; null where that isn't installed. */
export function findSpeaker() {
  search ??= Effect.runPromise(runProgram(PROGRAM, ['--version'])).then(
    ({ code }) => (code === 0 ? speak : null),
    () => null,
  )
  return search
}
