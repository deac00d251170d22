/*
 * Turns text into sound with a downloaded model that runs in a process of its own, and falls back
 * to eSpeak. A request looks for the model's folder, picks a speaker from the cast, opens the
 * voices and reads, one text at a time. The cast comes from the speakers' pitches, which are
 * measured once and kept in a file. A model that fails to open or to be heard is given up, and
 * null then travels back to `speak`, which decides between eSpeak and an error.
 */
import { basename, join } from 'node:path'
import { Effect, Exit, Scope, Semaphore } from 'effect'
import { z } from 'zod'
import { number } from '../common/checks'
import { parseJsonOrNull } from '../common/parseJsonOrNull'
import type { Speak, Speaker, Speech, SpokenVoice } from '../common/speaker'
import { SAMPLE_VOICES } from '../common/spokenVoices'
import { castSpeakers } from './casting'
import type { ReadingJobs } from './commands/voice/readingJobs'
import type { ModelFolders } from './lib/assets/assetsPath'
import { PUBLIC_MODEL_FILES } from './lib/assets/publicModelFiles'
import { findPublicModel, giveUpPublicModel } from './lib/assets/publicModels'
import { readFileGraceful } from './lib/atomicFile'
import { atomicWriteJson } from './lib/atomicWriteJson'
import { builtProgram } from './lib/builtProgram'
import { log } from './lib/log'
import { makeJobProcess } from './lib/programs/jobProcess'
import { keepOpened } from './lib/programs/keepOpened'
import { speak as speakWithEspeak } from './speaker'

/** How high the model's speakers speak, in hertz; null where nobody is heard. */
const heardPitches = z
  .array(number.positive().nullable())
  .refine((pitches) => pitches.filter(Boolean).length >= SAMPLE_VOICES.length, {
    error: 'Most speakers of the model can not be heard',
  })

const { subdir, published } = PUBLIC_MODEL_FILES.voices
const MODEL = basename(published)

interface Programs {
  models: string
  espeak: Speak
}

/** Reads aloud with the public model where that is there and works, else with eSpeak. */
export function makeSpeaker(
  folders: ModelFolders,
  { models, espeak }: Programs = { models: builtProgram('models'), espeak: speakWithEspeak },
): Required<Speaker> & { stop(): Promise<void> } {
  // Owns what `makeProcess` acquires, so closing it in `stop` releases the process.
  const scope = Scope.makeUnsafe()
  const makeProcess = makeJobProcess<ReadingJobs>(models)
  const { run } = Effect.runSync(Scope.provide(makeProcess, scope))
  /** Each text takes up to 2 GB of memory. */
  const oneAtATime = Semaphore.makeUnsafe(1).withPermit
  const stopping = new AbortController()
  // Work ends when either the caller's signal or `stop` aborts. Without a caller's signal, `stop`
  // alone can end it.
  const untilStopped = <A>(work: Effect.Effect<A, Error>, signal = stopping.signal) =>
    Effect.runPromise(work, { signal: AbortSignal.any([signal, stopping.signal]) })

  // Turns a failure into null, so that the caller goes on with eSpeak, and marks the model as
  // given up.
  const giveUp = (folder: string) => (error: unknown) =>
    Effect.sync(() => {
      giveUpPublicModel(folder, error)
      return null
    })

  /** What it takes to hear all speakers is done once. */
  const findCast = Effect.fnUntraced(function* (folder: string) {
    const file = join(folders.assetsDir, subdir, `${MODEL}-pitches.json`)
    // A missing, unreadable or damaged file all end the same way: the check finds no `data`, and
    // the speakers are heard below.
    const kept = yield* Effect.promise(() => readFileGraceful(file).catch(() => null))
    const { data } = heardPitches.safeParse(parseJsonOrNull(kept ?? ''))
    if (data) return castSpeakers(data)
    const heard = yield* run('hearSpeakers', folder)
    const pitches = yield* Effect.try({
      try: () => heardPitches.parse(heard),
      catch: (error) => error as Error,
    })
    // Failing to keep the pitches costs no more than hearing them again at a later start; this run
    // has its cast anyway.
    const notKept = (error: unknown) => log.warn('[voices] the speakers are heard anew', error)
    yield* Effect.promise(() => atomicWriteJson(file, pitches).catch(notKept))
    return castSpeakers(pitches)
  })

  const keep = keepOpened<ReturnType<typeof castSpeakers> | null>()

  /** Null where eSpeak reads. */
  async function speakerFor(voice: SpokenVoice) {
    const folder = await findPublicModel(folders, 'voices')
    if (folder === null) return null
    const cast = await keep(folder, () =>
      untilStopped(findCast(folder).pipe(Effect.catch(giveUp(folder)))),
    )
    return cast && { folder, speaker: cast(voice) }
  }

  const read = Effect.fnUntraced(function* ({ voice, ...speech }: Speech) {
    const found = yield* Effect.promise(() => speakerFor(voice))
    const isOpen =
      found &&
      (yield* run('openVoices', found.folder).pipe(
        Effect.as(true),
        Effect.catch(giveUp(found.folder)),
      ))
    // Unlike a failure to open, one while reading is not caught: it rejects this text and leaves
    // the model in use for the next.
    return isOpen ? yield* run('readAloud', { ...speech, ...found }) : null
  })

  return {
    async speak(speech, signal) {
      const sound = await untilStopped(oneAtATime(read(speech)), signal)
      // Null means that no model could be used. Whoever was promised a real voice gets an error
      // here, not eSpeak's sound.
      if (!sound && speech.isReal) throw new Error('The model for real voices is gone or failed')
      return sound ?? espeak(speech, signal)
    },
    // Looks just for the model's files and does not open them, so `speak` can still fail after a
    // true answer.
    isReal: async () => (await findPublicModel(folders, 'voices')) !== null,
    async readerOf(voice) {
      const found = await speakerFor(voice)
      return found ? `${MODEL}-${found.speaker}` : undefined
    },
    async stop() {
      // Aborts running and waiting work first, then closes the scope that the work depends on.
      stopping.abort()
      await Effect.runPromise(Scope.close(scope, Exit.void))
    },
  }
}
