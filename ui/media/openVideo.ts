import { ALL_FORMATS, CustomSource, Input, type InputVideoTrack } from 'mediabunny'
import { SMALLEST_HD_HEIGHT } from '../../common/media'
import clearPictureThread from '../../node_modules/mediabunny/dist/bundles/mediabunny.worker.js?url&no-inline'

// It puts transparent pictures together in threads of its own. Without this address it would start them from a
// blob, which the page forbids.
Object.assign(globalThis, { [Symbol.for('mediabunny:workerUrl')]: clearPictureThread })

export interface VideoFile {
  url: string
  /** In bytes. */
  size: number
}

const PATIENCE_MS = 10_000

/** Reads only those bytes of a local video that are needed. */
export function openVideo({ url, size }: VideoFile, patience?: AbortSignal): Input {
  const read = async (start: number, end: number) => {
    const headers = { Range: `bytes=${start}-${end - 1}` }
    const signal = patience ?? AbortSignal.timeout(PATIENCE_MS)
    const response = await fetch(url, { headers, signal })
    if (!response.ok) throw new Error(`The video can't be read: ${response.status}`)
    return new Uint8Array(await response.arrayBuffer())
  }
  const source = new CustomSource({ getSize: () => size, read, prefetchProfile: 'fileSystem' })
  return new Input({ formats: ALL_FORMATS, source })
}

/**
 * The picture that players show. Where a small film doesn't tell how its colours are stored, they and FFmpeg take
 * them for those of old television. The decoder has to be told.
 */
export async function pictureOf(file: Input): Promise<InputVideoTrack | undefined> {
  const [picture] = await file.getVideoTracks()
  if (!picture || (await picture.getCodedHeight()) >= SMALLEST_HD_HEIGHT) return picture
  const config = await picture.getDecoderConfig()
  if (config && !config.colorSpace?.matrix) {
    const colorSpace = { ...config.colorSpace, matrix: 'smpte170m' } as const
    picture.getDecoderConfig = async () => ({ ...config, colorSpace })
  }
  return picture
}
