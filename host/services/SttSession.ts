import { statSync } from 'node:fs'
import { join } from 'node:path'
import { Context, Effect, Layer } from 'effect'
import type { SpeechSpan, SttAnalysis, SttLanguage, Transcript } from '../../common/speech'
import { findModel, MODELS, type ModelFolders } from '../lib/assets/assetsPath'
import { openModel } from '../lib/assets/openModel'
import { PUBLIC_MODEL_FILES } from '../lib/assets/publicModelFiles'
import { findPublicModel, giveUpPublicModel } from '../lib/assets/publicModels'
import { builtProgram } from '../lib/builtProgram'
import { OnnxError, onnxError } from '../lib/errors'
import { log } from '../lib/log'
import { makeJobProcess } from '../lib/programs/jobProcess'

export interface SpeechModel {
  folder: string
  files: { encoder: string; decoder: string; joiner: string; tokens: string }
  modelType?: string
}

interface Recording {
  wavPath: string
  model: SpeechModel
}

/** What a process for speech can do. The functions are in the room `voice`; data is copied there and back. */
export type SpeechJobs = {
  loadRecognizer: (model: SpeechModel) => Promise<void>
  analyze: (recording: Recording) => Promise<Omit<SttAnalysis, 'speech'>>
  transcribeSegments: (recording: Recording) => Promise<Transcript>
  detectSpeech: (wavPath: string) => Promise<SpeechSpan[]>
}

/** Needed where the files don't tell it. */
const MODEL_TYPES = { vi: undefined, en: 'nemo_transducer' }

/** Those that ship only hear where a syllable begins. One that knows words is larger by far. */
const LEAST_BYTES_FOR_WORDS = 1_000_000

const knowsWords = ({ folder, files }: SpeechModel) =>
  statSync(join(folder, files.encoder)).size >= LEAST_BYTES_FOR_WORDS

const failWith = (message: string) => Effect.mapError(onnxError(message))

/** Those that know words, and come when the user asks for them. */
const PUBLIC_MODELS = { vi: 'speechVi', en: 'speechEn' } as const

function modelIn(folder: string, language: SttLanguage, names: readonly string[]): SpeechModel {
  const [encoder = '', decoder = '', joiner = '', tokens = ''] = names
  return { folder, files: { encoder, decoder, joiner, tokens }, modelType: MODEL_TYPES[language] }
}

const makeSttSession = Effect.fnUntraced(function* (folders: ModelFolders) {
  // One for each model, so that a damaged one ends no work but its own.
  const makeProcess = makeJobProcess<SpeechJobs>(builtProgram('models'))
  const makeLoading = Effect.fnUntraced(function* (language: SttLanguage) {
    const { run } = yield* makeProcess
    return (model: SpeechModel) =>
      run('loadRecognizer', model).pipe(
        failWith(`Failed to initialise the sherpa-onnx ASR recognizer (${language})`),
        Effect.as({ run, model }),
      )
  })

  const findPublic = (language: SttLanguage) =>
    Effect.promise(async () => {
      const name = PUBLIC_MODELS[language]
      const folder = await findPublicModel(folders, name)
      return folder === null ? null : modelIn(folder, language, PUBLIC_MODEL_FILES[name].files)
    })

  const makeRecognizer = Effect.fnUntraced(function* (language: SttLanguage) {
    const loadOwn = yield* makeLoading(language)
    const loadPublic = yield* makeLoading(language)
    const own = MODELS[language]
    const openOwn = openModel(folders, own, `STT model (${language})`, (folder) =>
      loadOwn(modelIn(folder, language, own.files)),
    )
    return Effect.gen(function* () {
      const model = yield* findPublic(language)
      if (model === null) return yield* openOwn
      return yield* loadPublic(model).pipe(
        Effect.mapError((cause) => {
          // Without the system's libraries no model loads; the user is told how to get them.
          if (cause.reason && cause.reason !== 'unknown') return cause
          giveUpPublicModel(model.folder, cause)
          return new OnnxError({ message: cause.message, cause, reason: 'model_unusable' })
        }),
      )
    })
  })
  const recognizers = { vi: yield* makeRecognizer('vi'), en: yield* makeRecognizer('en') }
  const detector = yield* makeProcess

  /** Null when that can't be told: the rest of an analysis is of use without it. */
  const detectSpeech = (wavPath: string) =>
    detector.run('detectSpeech', wavPath).pipe(
      Effect.catch((error) => {
        log.warn('[stt] VAD failed', error)
        return Effect.succeed(null)
      }),
    )

  return {
    hasModel: (language: SttLanguage) => findModel(folders, MODELS[language]) !== null,

    /** Where it knows none, what an analysis tells of words is made up; its times are right. */
    knowsWords: Effect.fnUntraced(function* (language: SttLanguage) {
      const model = yield* findPublic(language)
      if (model) return knowsWords(model)
      const folder = findModel(folders, MODELS[language])
      return folder !== null && knowsWords(modelIn(folder, language, MODELS[language].files))
    }),

    analyze: Effect.fnUntraced(function* (wavPath: string, language: SttLanguage) {
      const { run, model } = yield* recognizers[language].pipe(
        // Its times are of use from any model, and its words are left out then.
        Effect.catchIf(
          (error) => error instanceof OnnxError && error.reason === 'model_unusable',
          () => recognizers[language],
        ),
      )
      const [heard, speech] = yield* Effect.all(
        [run('analyze', { wavPath, model }), detectSpeech(wavPath)],
        { concurrency: 'unbounded' },
      ).pipe(failWith('STT analysis failed'))
      return { ...heard, speech } satisfies SttAnalysis
    }),

    transcribeSegments: Effect.fnUntraced(function* (
      wavPath: string,
      language: SttLanguage = 'vi',
    ) {
      const { run, model } = yield* recognizers[language]
      if (!knowsWords(model)) {
        const message = `The STT model (${language}) knows no words`
        return yield* new OnnxError({ message, reason: 'knows_no_words' })
      }
      const { segments, isOverMusic } = yield* run('transcribeSegments', { wavPath, model }).pipe(
        failWith('STT caption transcription failed'),
      )
      const speech = segments.length === 0 ? yield* detectSpeech(wavPath) : null
      return { segments, isOverMusic, isUnclear: speech !== null && speech.length > 0 }
    }),
  }
})

/** Recognises speech on this computer. */
export class SttSession extends Context.Service<
  SttSession,
  Effect.Success<ReturnType<typeof makeSttSession>>
>()('desktop/SttSession') {
  static layer = (folders: ModelFolders) => Layer.effect(SttSession, makeSttSession(folders))
}
