import { join } from 'node:path'
import type { OfflineTts } from 'sherpa-onnx-node'
import { AI_SPEECH } from '../../../common/aiSpeech'
import { pitchOf, wavFile } from '../../../common/sound'
import type { Speech } from '../../../common/speaker'
import { keepOpened } from '../../lib/programs/keepOpened'
import { textToRead } from '../../lib/spokenText'
import { loadSherpa } from './speechJobs'

interface Reading extends Pick<Speech, 'text' | 'language' | 'speed'> {
  /** The number of one of the speakers that the model has. */
  speaker: number
}

export type ReadingJobs = typeof readingJobs

export const readingJobs = {
  async openVoices(folder: string) {
    await openVoices(folder)
  },

  /** Answers a WAV file, which tells that a machine speaks. */
  async readAloud({ folder, ...reading }: Reading & { folder: string }) {
    return read(await openVoices(folder), reading)
  },

  /** How high each speaker speaks, in hertz; null where nobody is heard. */
  async hearSpeakers(folder: string) {
    const voices = await openVoices(folder)
    const pitches: (number | null)[] = []
    for (let speaker = 0; speaker < SPEAKERS; speaker++) {
      const sound = await read(voices, { text: GREETING, language: 'vi', speed: 1, speaker })
      pitches.push(await pitchOf(new Blob([sound])))
    }
    return pitches
  },
}

const SPEAKERS = 10
const GREETING = 'Xin chào các bạn, chúc cả nhà một ngày thật vui!'

/** Its makers take these for the usual ones. */
const USUAL_SPEED = 1.05
const STEPS = 8

async function read(voices: OfflineTts, { text, language, speed, speaker }: Reading) {
  const { samples, sampleRate } = await voices.generateAsync({
    text: textToRead(text, language),
    generationConfig: {
      sid: speaker,
      speed: USUAL_SPEED * speed,
      numSteps: STEPS,
      extra: { lang: language },
    },
  })
  if (samples.length === 0) throw new Error('The model has read nothing aloud')
  return wavFile(inParts(samples, 10 * sampleRate), sampleRate, AI_SPEECH)
}

/** So that an hour of speech isn't copied as a whole once more. */
function* inParts(samples: Float32Array, length: number) {
  for (let start = 0; start < samples.length; start += length) {
    yield samples.subarray(start, start + length)
  }
}

const keep = keepOpened<OfflineTts>()

const openVoices = (folder: string) =>
  keep(folder, async () => {
    const { OfflineTts } = await loadSherpa()
    const supertonic = {
      durationPredictor: join(folder, 'duration_predictor.int8.onnx'),
      textEncoder: join(folder, 'text_encoder.int8.onnx'),
      vectorEstimator: join(folder, 'vector_estimator.int8.onnx'),
      vocoder: join(folder, 'vocoder.int8.onnx'),
      ttsJson: join(folder, 'tts.json'),
      unicodeIndexer: join(folder, 'unicode_indexer.bin'),
      voiceStyle: join(folder, 'voice.bin'),
    }
    return OfflineTts.createAsync({ model: { supertonic, numThreads: 2, provider: 'cpu' } })
  })
