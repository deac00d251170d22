import { ALL_FORMATS, CustomSource, Input, VideoSample, VideoSampleSink } from 'mediabunny'
import { Peer } from '../../common/peer'
import type { VideoFile } from './thumbnails'

const THUMBNAIL_EDGE = 256
/** Many clips are still black at their very start. */
const FRAME_SECONDS = 0.1
const PATIENCE_MS = 10_000

/**
 * A picture of the video, as a data URL. Frames are decoded and drawn in this thread, and only the
 * bytes that they need are read: video elements hold the page up where many stand together.
 */
async function makeVideoThumbnail({ url, size }: VideoFile): Promise<string> {
  const patience = AbortSignal.timeout(PATIENCE_MS)
  const read = async (start: number, end: number) => {
    const headers = { Range: `bytes=${start}-${end - 1}` }
    const response = await fetch(url, { headers, signal: patience })
    if (!response.ok) throw new Error(`The video can't be read: ${response.status}`)
    return new Uint8Array(await response.arrayBuffer())
  }
  const source = new CustomSource({ getSize: () => size, read, prefetchProfile: 'fileSystem' })
  const video = new Input({ formats: ALL_FORMATS, source })
  const isOver = new Promise<never>((_, reject) => {
    patience.onabort = () => reject(patience.reason)
  })
  try {
    return await Promise.race([drawFrame(video), isOver])
  } finally {
    video.dispose()
  }
}

async function drawFrame(video: Input) {
  const track = await video.getPrimaryVideoTrack()
  const start = await track?.getFirstTimestamp()
  const frame = track && (await new VideoSampleSink(track).getSample((start ?? 0) + FRAME_SECONDS))
  if (!frame) throw new Error('The file has no picture.')
  try {
    const scale = THUMBNAIL_EDGE / Math.max(frame.displayWidth, frame.displayHeight)
    const canvas = new OffscreenCanvas(
      Math.max(1, Math.round(frame.displayWidth * scale)),
      Math.max(1, Math.round(frame.displayHeight * scale)),
    )
    const small = new VideoSample(await shrink(frame, scale), {
      timestamp: 0,
      rotation: frame.rotation,
      flip: frame.flip,
    })
    const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D
    small.draw(context, 0, 0, canvas.width, canvas.height)
    small.close()
    return await toDataUrl(await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.7 }))
  } finally {
    frame.close()
  }
}

/**
 * Without a graphics card, the browser keeps a copy of every frame that is drawn, up to half a
 * gigabyte of them. It keeps none of bare pixels.
 */
async function shrink(frame: VideoSample, scale: number) {
  const { width, height } = frame.visibleRect
  const pixels = new Uint8ClampedArray(frame.allocationSize({ format: 'RGBA' }))
  await frame.copyTo(pixels, { format: 'RGBA' })
  return createImageBitmap(new ImageData(pixels, width, height), {
    resizeWidth: Math.max(1, Math.round(width * scale)),
    resizeHeight: Math.max(1, Math.round(height * scale)),
    resizeQuality: 'medium',
  })
}

async function toDataUrl(picture: Blob) {
  const bytes = new Uint8Array(await picture.arrayBuffer())
  return `data:${picture.type};base64,${btoa(String.fromCharCode(...bytes))}`
}

const page = new Peer(
  (answer) => postMessage(answer),
  (_, [file]) => makeVideoThumbnail(file as VideoFile),
)
addEventListener('message', ({ data }) => page.receive(data))
