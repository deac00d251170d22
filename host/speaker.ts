import { Effect } from 'effect'
import type { Speak, Speech, SpokenVoice } from '../common/speaker'
import { builtProgram } from './lib/builtProgram'
import { lastStderrLine } from './lib/media/errorOutput'
import { runProgram } from './lib/programs/runProgram'
import { textToRead } from './lib/spokenText'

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

/** Of a pitch, which goes from 0 to 99. */
const USUAL_PITCH = 50
const STEPS_IN_OCTAVE = 58

/** A higher one shortens the pauses too, so that the double takes less than half the time. */
const USUAL_WORDS_PER_MINUTE = 175
const PACE = 0.93

function argumentsFor({ language, voice, speed }: Speech) {
  const name = variantFor(voice)
  const pitch = USUAL_PITCH + STEPS_IN_OCTAVE * Math.log2(voice.pitchHz / VARIANTS[name][language])
  return [
    `${language === 'en' ? 'en-us' : language}+${name}`,
    String(Math.round(Math.min(99, Math.max(0, pitch)))),
    String(Math.round(USUAL_WORDS_PER_MINUTE * speed ** PACE)),
  ]
}

/** Reads aloud with the built program `espeak.ts`. */
export const speakWith =
  (program: string): Speak =>
  async (speech, signal) => {
    const parts: Buffer[] = []
    const spoken = runProgram(process.execPath, [program, ...argumentsFor(speech)], {
      input: textToRead(speech.text, speech.language),
      onOutput: (part) => parts.push(part),
    }).pipe(
      Effect.flatMap(({ code, stderr }) =>
        code === 0
          ? Effect.succeed(Buffer.concat(parts))
          : Effect.fail(new Error(`Nothing was read aloud: ${lastStderrLine(stderr)}`)),
      ),
    )
    return Effect.runPromise(spoken, { signal })
  }

export const speak = speakWith(builtProgram('espeak'))
