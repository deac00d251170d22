import type { Input } from 'mediabunny'

/** What a file really holds; null for a track that it doesn't have. */
export interface Tracks {
  pictureSecs: number | null
  soundSecs: number | null
}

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

/**
 * Whether the pictures are stored in the order in which they are shown, and no others before them,
 * as in a clip that was trimmed without encoding it. Only then can a clip be joined with others, and
 * left at any picture, without decoding it.
 */
export const isInOrder = (path: string) =>
  withFile(path, async (file, { EncodedPacketSink }) => {
    const track = await file.getPrimaryVideoTrack()
    if (!track) return true
    let last = -0.001 // seconds; what lies before the start is not shown
    const packets = new EncodedPacketSink(track)
    for await (const { timestamp } of packets.packets(undefined, undefined, {
      metadataOnly: true,
    })) {
      if (timestamp < last) return false
      last = timestamp
    }
    return true
  })

async function withFile<A>(
  path: string,
  read: (file: Input, library: typeof import('mediabunny')) => Promise<A>,
) {
  // Loaded when it is first needed: that takes a tenth of a second, which the start can do without.
  const library = await import('mediabunny')
  const file = new library.Input({
    formats: library.ALL_FORMATS,
    source: new library.FilePathSource(path),
  })
  try {
    return await read(file, library)
  } finally {
    file.dispose()
  }
}
