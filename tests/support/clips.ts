import { execFile } from 'node:child_process'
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

/** A source of silence but for a short tone at a tenth of a second. */
export const click = (secs: number) => {
  const tone = "aevalsrc='0.8*sin(2*PI*1000*t)*between(t,0.1,0.12)'"
  return ['-f', 'lavfi', '-i', `${tone}:s=48000:d=${secs}`]
}

/** The numbers of a video's pictures, in the order in which they are shown. */
export async function pictureNumbers(path: string) {
  const middle = ['-vf', 'crop=16:16,scale=1:1:out_range=full']
  const greys = ['-f', 'rawvideo', '-pix_fmt', 'gray', '-fps_mode', 'passthrough', '-']
  const shown = await ffmpeg('-i', path, ...middle, ...greys)
  return [...shown].map((grey) => Math.round((grey * 219) / 255 / GREY_STEP))
}

/** When the pictures begin, in seconds. */
export async function pictureTimes(path: string) {
  const args = ['-v', 'error', '-select_streams', 'v', '-show_entries', 'packet=pts_time']
  const { stdout } = await promisify(execFile)('ffprobe', [...args, '-of', 'csv=p=0', path])
  return stdout.trim().split('\n').map(Number.parseFloat)
}

/** When the tones of a sound begin, in seconds. */
export async function clickTimes(path: string) {
  const rate = 48_000
  const pcm = ['-ac', '1', '-ar', String(rate), '-f', 'f32le', '-']
  const samples = await ffmpeg('-i', path, '-af', 'aresample=async=1:first_pts=0', ...pcm)
  const times: number[] = []
  let lastLoud = Number.NEGATIVE_INFINITY
  for (let at = 0; at < samples.length / 4; at++) {
    if (Math.abs(samples.readFloatLE(at * 4)) < 0.2) continue
    if (at - lastLoud > rate / 20) times.push(at / rate)
    lastLoud = at
  }
  return times
}
