/** The part of the library that is used here; it brings no types. */
declare module 'sherpa-onnx-node' {
  interface Wave {
    samples: Float32Array
    sampleRate: number
  }

  interface OfflineStream {
    /** To be called once. */
    acceptWaveform(wave: Wave): void
  }

  interface RecognizerConfig {
    featConfig: { sampleRate: number; featureDim: number }
    modelConfig: {
      transducer: { encoder: string; decoder: string; joiner: string }
      tokens: string
      modelType?: string
      numThreads: number
      provider: string
      debug: boolean
    }
  }

  class OfflineRecognizer {
    static createAsync(config: RecognizerConfig): Promise<OfflineRecognizer>
    createStream(): OfflineStream
    decodeAsync(
      stream: OfflineStream,
    ): Promise<{ text: string; tokens?: string[]; timestamps?: number[] }>
  }

  interface VadConfig {
    sileroVad: {
      model: string
      threshold: number
      minSilenceDuration: number
      minSpeechDuration: number
      maxSpeechDuration: number
      windowSize: number
    }
    sampleRate: number
    numThreads: number
    debug: boolean
  }

  /** A queue of the pieces of speech that were found so far. */
  class Vad {
    constructor(config: VadConfig, bufferSizeInSeconds: number)
    acceptWaveform(samples: Float32Array): void
    flush(): void
    isEmpty(): boolean
    front(): { start: number; samples: Float32Array }
    pop(): void
  }

  interface TtsConfig {
    model: {
      supertonic: {
        durationPredictor: string
        textEncoder: string
        vectorEstimator: string
        vocoder: string
        ttsJson: string
        unicodeIndexer: string
        voiceStyle: string
      }
      numThreads: number
      provider: string
    }
  }

  class OfflineTts {
    static createAsync(config: TtsConfig): Promise<OfflineTts>
    /** Answers no samples for what it can't read. */
    generateAsync(request: {
      text: string
      generationConfig: {
        sid: number
        speed: number
        numSteps: number
        /** The language counts nowhere else; without it, all is English. */
        extra: { lang: string }
      }
    }): Promise<Wave>
  }

  const library: {
    OfflineRecognizer: typeof OfflineRecognizer
    OfflineTts: typeof OfflineTts
    Vad: typeof Vad
    readWave(path: string): Wave
  }
  export default library
  export type { OfflineRecognizer, OfflineTts, Wave }
}
