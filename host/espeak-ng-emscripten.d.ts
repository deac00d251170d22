/** The part of the library that is used here; it brings no types. */
declare module '@echogarden/espeak-ng-emscripten' {
  interface Options {
    /** Answers the voices and dictionaries; without it, some names of folders keep them from being found. */
    getPreloadedPackage(): ArrayBufferLike
  }

  interface Speaker {
    readonly samplerate: number
    /** Answers 0 when there is such a voice. */
    set_voice(name: string): number
    set_pitch(pitch: number): void
    set_rate(wordsPerMinute: number): void
    /** Takes a text with markup. Hands on the sound in parts, the last of which is empty. */
    synthesize(markup: string, onSound: (samples: Int16Array | null) => void): void
  }

  export default function load(options: Options): Promise<{ eSpeakNGWorker: new () => Speaker }>
}
