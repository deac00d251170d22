import { execFile, spawn } from 'node:child_process'
import { truncate, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { promisify } from 'node:util'

/** Runs FFmpeg and answers with what it prints. */
export async function ffmpeg(...args: string[]) {
  const options = { encoding: 'buffer', maxBuffer: 2 ** 28 } as const
  const { stdout } = await promisify(execFile)('ffmpeg', ['-v', 'error', '-y', ...args], options)
  return stdout
}

/** The first picture of a source, as a PNG. */
export const drawPng = (source: string) =>
  ffmpeg(
    ...['-f', 'lavfi', '-i', source, '-frames:v', '1'],
    ...['-f', 'image2pipe', '-c:v', 'png', '-'],
  )

export const x264 = ['-c:v', 'libx264', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p']

/** A green film of a second, whose picture changes its size halfway, as in recordings of calls. */
export async function makeChangingFilm(path: string, ...sizes: [string, string]) {
  const parts = sizes.map((size, at) => {
    const picture = ['-f', 'lavfi', '-i', `color=lime:s=${size}:r=30:d=0.5`, ...x264]
    return ffmpeg(...picture, '-output_ts_offset', `${at / 2}`, '-f', 'mpegts', '-')
  })
  await writeFile(path, await Promise.all(parts))
}

/** A sound that takes FFmpeg an hour to read, and hardly any room on the disk. */
export async function makeEndlessSound(path: string) {
  const header = Buffer.alloc(44, 0xff) // where it could tell lengths, it says that it knows none
  header.write('RIFF')
  header.write('WAVEfmt ', 8)
  const [floats, channels, rate, bits] = [3, 8, 192_000, 64]
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(floats, 20)
  header.writeUInt16LE(channels, 22)
  header.writeUInt32LE(rate, 24)
  header.writeUInt32LE((rate * channels * bits) / 8, 28)
  header.writeUInt16LE((channels * bits) / 8, 32)
  header.writeUInt16LE(bits, 34)
  header.write('data', 36)
  await writeFile(path, header)
  await truncate(path, 2 ** 40)
}

/** One clip may have this many pictures, so that the next one's numbers follow on. */
export const PICTURES = 25
const GREY_STEP = 4
const BLACK = 16

/** A source of pictures each of one grey, which tells its number. */
export const numberedPictures = (firstNumber: number, { fps = '30', pictures = PICTURES } = {}) => {
  const grey = `${BLACK}+(${firstNumber}+N)*${GREY_STEP}`
  const source = `color=s=16x16:r=${fps},geq=lum='${grey}':cb=128:cr=128`
  return ['-f', 'lavfi', '-i', `${source},trim=end_frame=${pictures}`]
}

/**
 * 45 of them, with some noise, in the 4:4:4 of x264 before 2017. Whoever begins to read it at its second
 * key frame, a quarter of a second later, gets damaged pictures.
 */
export const OLD_FILM = join(import.meta.dirname, 'oldEncoder.mp4')

/**
 * As a browser records it: without a length, an index or a rate. It has a new picture every tenth of a second, until
 * the last one stays from 0.9 s on, and tones at 0.45 and 1.95 s. It ends after 2.44 s.
 */
export const RECORDED_FILM = join(import.meta.dirname, 'recorded.webm')

/** A source of silence but for a short tone at a tenth of a second. */
export const click = (secs: number) => {
  const tone = "aevalsrc='0.8*sin(2*PI*1000*t)*between(t,0.1,0.12)'"
  return ['-f', 'lavfi', '-i', `${tone}:s=48000:d=${secs}`]
}

const GREYS = [
  ...['-map', '0:v:0', '-vf', 'crop=16:16,scale=1:1:out_range=full', '-pix_fmt', 'gray'],
  ...['-fps_mode', 'passthrough', '-f', 'rawvideo'],
]

const SOUND_RATE = 48_000
const SAMPLES = [
  ...['-map', '0:a:0', '-af', 'aresample=async=1:first_pts=0'],
  ...['-ac', '1', '-ar', String(SOUND_RATE), '-f', 'f32le'],
]

/** The numbers of a video's pictures, in the order in which they are shown. */
export const pictureNumbers = async (path: string) =>
  numbersOf(await ffmpeg('-i', path, ...GREYS, '-'))

/** When the tones of a sound begin, in seconds. */
export const clickTimes = async (path: string) => tonesOf(await ffmpeg('-i', path, ...SAMPLES, '-'))

/** Both of these, and when the pictures begin, from a single run of FFmpeg. */
export async function watch(path: string) {
  const outputs = [
    [...GREYS, 'pipe:1'],
    [...SAMPLES, 'pipe:3'],
    ['-map', '0:v:0', '-c', 'copy', '-f', 'framecrc', 'pipe:4'],
  ]
  const { stdio } = spawn('ffmpeg', ['-v', 'error', '-copyts', '-i', path, ...outputs.flat()], {
    stdio: ['ignore', 'pipe', 'inherit', 'pipe', 'pipe'],
  })
  const read = [stdio[1], stdio[3], stdio[4]].map((output) => buffer(output as Readable))
  const [greys, samples, packets] = (await Promise.all(read)) as [Buffer, Buffer, Buffer]
  return { numbers: numbersOf(greys), clicks: tonesOf(samples), times: startsOf(String(packets)) }
}

const numbersOf = (greys: Buffer) =>
  [...greys].map((grey) => Math.round((grey * 219) / 255 / GREY_STEP))

function tonesOf(samples: Buffer) {
  const times: number[] = []
  let lastLoud = Number.NEGATIVE_INFINITY
  for (let at = 0; at < samples.length / 4; at++) {
    if (Math.abs(samples.readFloatLE(at * 4)) < 0.2) continue
    if (at - lastLoud > SOUND_RATE / 20) times.push(at / SOUND_RATE)
    lastLoud = at
  }
  return times
}

/** Reads FFmpeg's list of packets: the unit of time, then a line for each with its start as third. */
function startsOf(packets: string) {
  const [, unit] = /^#tb 0: 1\/(\d+)$/m.exec(packets) ?? []
  const lines = packets.split('\n').filter((line) => /^\d/.test(line))
  return lines.map((line) => Number(line.split(',')[2]) / Number(unit))
}

/** Where an upright video of 1080 × 1920 pixels is white at a second. */
export async function whitePixels(path: string, sec = 1) {
  const onePicture = ['-ss', `${sec}`, '-i', path, '-frames:v', '1', '-pix_fmt', 'gray']
  const greys = await ffmpeg(...onePicture, '-f', 'rawvideo', '-')
  if (greys.length !== 1080 * 1920) throw new Error(`A picture has ${greys.length} pixels`)
  return [...greys.entries()]
    .filter(([, grey]) => grey > 200)
    .map(([at]) => ({ x: at % 1080, y: Math.floor(at / 1080) }))
}
