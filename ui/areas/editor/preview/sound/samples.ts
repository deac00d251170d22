import { AudioBufferSink, type WrappedAudioBuffer } from 'mediabunny'
import { DEFAULT_SAMPLE_RATE } from '../../../../../common/media'
import type { Film } from '../media/films'

/** What the left and the right side hear, `DEFAULT_SAMPLE_RATE` times a second. */
export type Stereo = [left: Float32Array<ArrayBuffer>, right: Float32Array<ArrayBuffer>]

export const silence = (count: number): Stereo => [new Float32Array(count), new Float32Array(count)]

const BLOCK = 2 * DEFAULT_SAMPLE_RATE
/** Of a few megabytes each, for all files together. */
const MOST_BLOCKS = 40
/** What is decoded first after a jump into a file is damaged. */
const MARGIN_SECS = 0.2

/** The ones not used for the longest time come first. */
const blocks = new Map<string, Promise<Stereo>>()
const names = new WeakMap<Film, string>()

function blockOf(film: Film, index: number): Promise<Stereo> {
  const name = names.get(film) ?? crypto.randomUUID()
  names.set(film, name)
  const key = `${name} ${index}`
  const block = blocks.get(key) ?? decodeBlock(film, index)
  blocks.delete(key)
  blocks.set(key, block)
  const [oldest] = blocks.keys()
  if (oldest && blocks.size > MOST_BLOCKS) blocks.delete(oldest)
  block.catch(() => blocks.delete(key)) // a disk may have been asleep
  return block
}

/** Nobody needs them until the next film is opened. */
export const forgetSamples = (): void => blocks.clear()

/** So many samples of a file from one on; silence where it has none. */
export async function readSamples(film: Film, first: number, count: number): Promise<Stereo> {
  const samples = silence(count)
  const end = first + count
  for (let index = Math.max(0, Math.floor(first / BLOCK)); index * BLOCK < end; index++) {
    const start = index * BLOCK
    const from = Math.max(first, start)
    const block = await blockOf(film, index)
    for (const [side, heard] of samples.entries()) {
      heard.set(block[side]?.subarray(from - start, end - start) ?? [], from - first)
    }
  }
  return samples
}

async function decodeBlock({ sound, start }: Film, index: number): Promise<Stereo> {
  if (!sound) return silence(BLOCK)
  const from = start + (index * BLOCK) / DEFAULT_SAMPLE_RATE
  const to = from + BLOCK / DEFAULT_SAMPLE_RATE
  const parts = new AudioBufferSink(sound).buffers(from - MARGIN_SECS, to + MARGIN_SECS)
  const decoded: WrappedAudioBuffer[] = []
  for await (const part of parts) decoded.push(part)
  // Some files name half the rate that they are decoded to.
  const rate = decoded[0]?.buffer.sampleRate ?? DEFAULT_SAMPLE_RATE
  const first = Math.floor((from - MARGIN_SECS) * rate)
  const joined = silence(Math.ceil((to - from + 2 * MARGIN_SECS) * rate))
  for (const { buffer, timestamp } of decoded) {
    const at = Math.round(timestamp * rate) - first
    for (const [side, samples] of sidesOf(buffer).entries()) place(joined[side], samples, at)
  }
  return joined.map((side) => resample(side, from * rate - first, rate)) as Stereo
}

/** The voices of a film with more channels are in the third. */
function sidesOf(buffer: AudioBuffer) {
  const channels = Array.from({ length: buffer.numberOfChannels }, (_, channel) =>
    buffer.getChannelData(channel),
  )
  const [left = new Float32Array(), right = left, middle] = channels
  if (!middle || channels.length < 5) return [left, right]
  return [left, right].map((side) =>
    side.map((sample, at) => sample + Math.SQRT1_2 * (middle[at] ?? 0)),
  )
}

function place(side: Float32Array | undefined, part: Float32Array, at: number) {
  const skipped = Math.max(0, -at)
  const room = (side?.length ?? 0) - at
  if (skipped < Math.min(part.length, room)) side?.set(part.subarray(skipped, room), at + skipped)
}

/** A block from a place on, as a curve through what there is. */
function resample(side: Float32Array, from: number, rate: number): Float32Array<ArrayBuffer> {
  const block = new Float32Array(BLOCK)
  if (rate === DEFAULT_SAMPLE_RATE) {
    const first = Math.round(from)
    block.set(side.subarray(first, first + BLOCK))
    return block
  }
  const step = rate / DEFAULT_SAMPLE_RATE
  for (let at = 0; at < BLOCK; at++) {
    const place = from + at * step
    const index = Math.floor(place)
    const t = place - index
    const a = side[index - 1] ?? 0
    const b = side[index] ?? 0
    const c = side[index + 1] ?? 0
    const d = side[index + 2] ?? 0
    block[at] = b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))
  }
  return block
}
