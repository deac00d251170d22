import { EncodedPacketSink, type Input, VideoSample, VideoSampleSink } from 'mediabunny'
import { Peer } from '../../common/peer'
import { toDataUrl } from '../kit/toDataUrl'
import type { Frame } from './frameCache'
import { openVideo, pictureOf, type VideoFile } from './openVideo'
import type { ShownFilm, WantedFrame } from './shownFilms'

// Frames are decoded and drawn in this thread, and only the bytes that they need are read: video
// elements hold the page up where many stand together.

const THUMBNAIL_EDGE = 256
const STRIP_HEIGHT = 144
const PATIENCE_MS = 10_000
const LONGEST_DECODED_SECONDS = 60

/** A picture of the video, as a data URL. */
async function makeThumbnail(file: VideoFile, moment: number): Promise<string> {
  const patience = AbortSignal.timeout(PATIENCE_MS)
  const video = openVideo(file, patience)
  const isOver = new Promise<never>((_, reject) => {
    patience.onabort = () => reject(patience.reason)
  })
  try {
    return await Promise.race([drawFrameAt(video, moment), isOver])
  } finally {
    video.dispose()
  }
}

async function drawFrameAt(video: Input, moment: number) {
  const track = await pictureOf(video)
  const start = await track?.getFirstTimestamp()
  const frame = track && (await new VideoSampleSink(track).getSample((start ?? 0) + moment))
  if (!frame) throw new Error('The file has no picture.')
  return draw(frame, THUMBNAIL_EDGE / Math.max(frame.displayWidth, frame.displayHeight))
}

/** The frame is closed then. */
async function draw(frame: VideoSample, scale: number): Promise<string> {
  try {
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
    premultiplyAlpha: 'none', // a frame that is made of it would be darker else, where it is transparent
  })
}

/** The films on whose timelines the user looks. They stay open, for a long one has a long index. */
const shown = new Map<string, Input>()
let making = new AbortController()

/** Sends the wanted pictures one after the other, until others are wanted. */
async function makeFrames(films: ShownFilm[]) {
  making.abort()
  making = new AbortController()
  const { signal } = making
  for (const [url, video] of shown) {
    if (films.some(({ file }) => file.url === url)) continue
    video.dispose()
    shown.delete(url)
  }
  for (const { file, wanted } of films) {
    if (signal.aborted) return
    if (wanted.length === 0) continue
    const video = shown.get(file.url) ?? openVideo(file)
    shown.set(file.url, video)
    await makeFramesOf(video, wanted, signal).catch(() => {
      // One that can't be decoded has no pictures; the player says so.
    })
  }
}

async function makeFramesOf(video: Input, wanted: WantedFrame[], signal: AbortSignal) {
  const track = await pictureOf(video)
  if (!track || !(await track.canDecode())) return
  const packets = new EncodedPacketSink(track)
  const start = Math.max(0, await video.getFirstTimestamp()) // of the film, on its own clock
  const left = wanted.map((frame) => ({ ...frame, time: start + frame.time }))
  while (!signal.aborted && left.length > 0) {
    const samples = new VideoSampleSink(track).samplesAtTimestamps(timesOf([...left], packets))
    signal.onabort = () => void samples.return()
    try {
      for await (const sample of samples) {
        const { key } = left.shift() as WantedFrame
        const picture = sample ? await draw(sample, STRIP_HEIGHT / sample.displayHeight) : ''
        page.tell('frame', { key, picture } satisfies Frame)
      }
    } catch {
      left.shift() // a damaged place must not keep the rest from being seen
    }
  }
}

async function* timesOf(wanted: WantedFrame[], packets: EncodedPacketSink) {
  let time = 0
  for (const frame of wanted) {
    time = await nearTime(frame, packets, time)
    yield time
  }
}

const NO_TIME = Number.NEGATIVE_INFINITY
const WITHOUT_DATA = { metadataOnly: true }

/**
 * A key frame is had at once. Any other one takes all frames since the key frame before it, or since
 * the last picture, and in some videos these are hours: there is no picture then.
 */
async function nearTime({ time, reach }: WantedFrame, packets: EncodedPacketSink, last: number) {
  const before = await packets.getKeyPacket(time, WITHOUT_DATA)
  if (before && time - before.timestamp <= reach) return before.timestamp
  const after = before
    ? await packets.getNextKeyPacket(before, WITHOUT_DATA)
    : await packets.getFirstKeyPacket(WITHOUT_DATA)
  if (after && after.timestamp - time < reach) return after.timestamp
  if (!before) return after?.timestamp ?? time
  const decoded = last <= time ? Math.max(last, before.timestamp) : before.timestamp
  return time - decoded <= LONGEST_DECODED_SECONDS ? time : NO_TIME
}

const page = new Peer(
  (answer) => postMessage(answer),
  (request, args) =>
    request === 'thumbnail'
      ? makeThumbnail(...(args as Parameters<typeof makeThumbnail>))
      : makeFrames(args[0] as ShownFilm[]),
)
addEventListener('message', ({ data }) => page.receive(data))
