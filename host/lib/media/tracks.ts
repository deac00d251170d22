import { Effect } from 'effect'
import type { Input } from 'mediabunny'
import { FfmpegError } from '../errors'

/** What a file really holds; null for a track that it doesn't have. */
export interface Tracks {
  pictureSecs: number | null
  soundSecs: number | null
}

/** A length as messages show it. */
export const seconds = (value: number) => `${Math.round(value * 10) / 10} s`

/**
 * Reads a finished clip or voice-over by its own index. That takes some milliseconds, where a start
 * of `ffprobe` takes many times as long.
 */
export const readTracks = (path: string): Promise<Tracks> =>
  withFile(path, async (file) => {
    const picture = await file.getPrimaryVideoTrack()
    const sound = await file.getPrimaryAudioTrack()
    return {
      pictureSecs: picture && (await picture.computeDuration()),
      soundSecs: sound && (await sound.computeDuration()),
    }
  })

export const tracksOf = (path: string) =>
  Effect.tryPromise({
    try: () => readTracks(path),
    catch: () => new FfmpegError({ message: `${path} could not be read` }),
  })

export async function withFile<A>(path: string, read: (file: Input) => Promise<A>) {
  // Loaded when it is first needed: that takes a tenth of a second, which the start can do without.
  const { ALL_FORMATS, FilePathSource, Input } = await import('mediabunny')
  const file = new Input({ formats: ALL_FORMATS, source: new FilePathSource(path) })
  try {
    return await read(file)
  } finally {
    file.dispose()
  }
}
