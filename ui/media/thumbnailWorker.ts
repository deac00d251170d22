import {
  ALL_FORMATS,
  CustomSource,
  EncodedPacketSink,
  Input,
  VideoSample,
  VideoSampleSink,
} from 'mediabunny'
import { Peer } from '../../common/peer'
import { toDataUrl } from '../kit/toDataUrl'
import type { Frame } from './frameCache'
import type { VideoFile } from './pictureThread'
import type { WantedFrame } from './videoFrames'

// Frames are decoded and drawn in this thread, and only the bytes that they need are read: video
// elements hold the page up where many stand together.

const THUMBNAIL_EDGE = 256
const STRIP_HEIGHT = 144
const PATIENCE_MS = 10_000
const LONGEST_DECODED_SECONDS = 60

function openVideo({ url, size }: VideoFile, patience?: AbortSignal) {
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
  const [track] = await video.getVideoTracks()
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
  })
}

/** The video on whose timeline the user looks. It stays open, for a long one has a long index. */
let shown: { url: string; video: Input } | undefined
let stopMaking = () => {}

function leaveVideo(url: string) {
  if (shown?.url !== url) return
  stopMaking()
  shown.video.dispose()
  shown = undefined
}

/** Sends the wanted pictures one after the other, until others are wanted. */
async function makeFrames(file: VideoFile, wanted: WantedFrame[]) {
  stopMaking()
  let isOver = false
  stopMaking = () => {
    isOver = true
  }
  if (shown?.url !== file.url) {
    shown?.video.dispose()
    shown = { url: file.url, video: openVideo(file) }
  }
  const [track] = await shown.video.getVideoTracks()
  if (!track || !(await track.canDecode())) throw new Error('The file has no picture.')
  const packets = new EncodedPacketSink(track)
  const start = Math.max(0, await shown.video.getFirstTimestamp()) // of the film, on its own clock
  const left = wanted.map((frame) => ({ ...frame, time: start + frame.time }))
  while (!isOver && left.length > 0) {
    const samples = new VideoSampleSink(track).samplesAtTimestamps(timesOf([...left], packets))
    stopMaking = () => {
      isOver = true
      samples.return()
    }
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
  (request, [file, wanted]) => {
    if (request === 'thumbnail') return makeThumbnail(file as VideoFile, wanted as number)
    if (request === 'frames') return makeFrames(file as VideoFile, wanted as WantedFrame[])
    if (request === 'stop') return stopMaking()
    return leaveVideo(file as string)
  },
)
addEventListener('message', ({ data }) => page.receive(data))
