import { statSync } from 'node:fs'
import { join } from 'node:path'
import { Context, Effect, Layer } from 'effect'
import type { CaptionSegment, SpeechSpan, SttAnalysis, SttLanguage } from '../../common/speech'
import { findModel, MODELS, type ModelFolders } from '../lib/assets/assetsPath'
import { openModel } from '../lib/assets/openModel'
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
  transcribeSegments: (recording: Recording) => Promise<CaptionSegment[]>
  detectSpeech: (wavPath: string) => Promise<SpeechSpan[]>
}

/** Needed where the files don't tell it. */
const MODEL_TYPES = { vi: undefined, en: 'nemo_transducer' }

/** Those that ship only hear where a syllable begins. One that knows words is larger by far. */
const LEAST_BYTES_FOR_WORDS = 1_000_000

const knowsWords = ({ folder, files }: SpeechModel) =>
  statSync(join(folder, files.encoder)).size >= LEAST_BYTES_FOR_WORDS

const failWith = (message: string) => Effect.mapError(onnxError(message))

function modelIn(folder: string, language: SttLanguage): SpeechModel {
  const [encoder, decoder, joiner, tokens] = MODELS[language].files
  const files = { encoder, decoder, joiner, tokens }
  return { folder, files, modelType: MODEL_TYPES[language] }
}

const makeSttSession = Effect.fnUntraced(function* (folders: ModelFolders) {
  // One for each model, so that a damaged one ends no work but its own.
  const makeProcess = makeJobProcess<SpeechJobs>(builtProgram('models'))
  const makeRecognizer = Effect.fnUntraced(function* (language: SttLanguage) {
    const { run } = yield* makeProcess
    return openModel(folders, MODELS[language], `STT model (${language})`, (folder) => {
      const model = modelIn(folder, language)
      return run('loadRecognizer', model).pipe(
        failWith(`Failed to initialise the sherpa-onnx ASR recognizer (${language})`),
        Effect.as({ run, model }),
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
    knowsWords(language: SttLanguage) {
      const folder = findModel(folders, MODELS[language])
      return folder !== null && knowsWords(modelIn(folder, language))
    },

    analyze: Effect.fnUntraced(function* (wavPath: string, language: SttLanguage) {
      const { run, model } = yield* recognizers[language]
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
      return yield* run('transcribeSegments', { wavPath, model }).pipe(
        failWith('STT caption transcription failed'),
      )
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
