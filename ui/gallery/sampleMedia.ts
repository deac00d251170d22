/*
 * Stands in for media with eight moving clips and one voice-over, all encoded in the browser.
 * `statSample` makes them on its first call and stores them in `samples`. `sampleUrl` can't wait
 * and only reads that array, so it returns the path itself until a `statSample` has finished. Both
 * choose through `sampleFor`, so the size and the address given for a path belong to the same
 * sample.
 */
import {
  AudioBufferSource,
  BufferTarget,
  CanvasSource,
  Output,
  QUALITY_LOW,
  WebMOutputFormat,
} from 'mediabunny'

const SIZE = { width: 144, height: 256 }
const HUES = [0, 45, 90, 150, 200, 245, 290, 330]
const SECONDS = 2

type Sample = { url: string; size: number }
let making: Promise<Sample[]> | undefined
let samples: Sample[] = []

/** One voice-over stands for all of them, and one of a few clips for each video. */
function sampleFor(path: string): Sample | undefined {
  // The voice-over comes after the clips, at index 8.
  if (!path.endsWith('.mp4')) return samples[HUES.length]
  // The sum of the character codes picks the clip, so a path gets the same one each time. `a.mp4`
  // gives 97 + 46 + 109 + 112 + 52 = 416, and 416 % 8 = 0 is the first clip.
  const sum = [...path].reduce((total, char) => total + char.charCodeAt(0), 0)
  return samples[sum % HUES.length]
}

export const sampleUrl = (path: string) => sampleFor(path)?.url ?? path

/** The samples are made when somebody first asks for one. */
export async function statSample(path: string) {
  // `sampleFor` relies on this order, the clips as in `HUES` and the voice-over last.
  // `Promise.all` keeps it, whichever is ready first.
  making ??= Promise.all([...HUES.map((hue) => makeSample(440, hue)), makeSample(2000)])
  samples = await making
  return { size: sampleFor(path)?.size ?? 0, mtime: 0, isDirectory: false }
}

/** A tone and, with a hue, a picture that moves. */
async function makeSample(hertz: number, hue?: number): Promise<Sample> {
  const output = new Output({ format: new WebMOutputFormat(), target: new BufferTarget() })
  const canvas = Object.assign(document.createElement('canvas'), SIZE)
  const pictures = new CanvasSource(canvas, { codec: 'vp8', bitrate: QUALITY_LOW })
  const sound = new AudioBufferSource({ codec: 'opus', bitrate: QUALITY_LOW })
  if (hue !== undefined) output.addVideoTrack(pictures)
  output.addAudioTrack(sound)
  await output.start()
  await sound.add(await makeTone(hertz))
  // Without a hue the loop ends before its first turn, as there is no video track to add frames
  // to.
  for (let time = 0; hue !== undefined && time < SECONDS; time += 0.1) {
    draw(canvas, hue, time)
    await pictures.add(time, 0.1)
  }
  await output.finalize()
  const file = new Blob([output.target.buffer as ArrayBuffer])
  return { url: URL.createObjectURL(file), size: file.size }
}

function makeTone(frequency: number) {
  const context = new OfflineAudioContext(1, SECONDS * 48_000, 48_000)
  const tone = new OscillatorNode(context, { frequency })
  tone.connect(new GainNode(context, { gain: 0.3 })).connect(context.destination)
  tone.start()
  return context.startRendering()
}

function draw(canvas: HTMLCanvasElement, hue: number, time: number) {
  const context = canvas.getContext('2d') as CanvasRenderingContext2D
  const sky = context.createLinearGradient(0, 0, 0, SIZE.height)
  sky.addColorStop(0, `hsl(${hue} 60% 70%)`)
  sky.addColorStop(1, `hsl(${hue + 60} 50% 35%)`)
  context.fillStyle = sky
  context.fillRect(0, 0, SIZE.width, SIZE.height)
  context.fillStyle = `hsl(${hue + 200} 45% 50%)`
  context.beginPath()
  // The disc moves right by 30 pixels a second, starting at x = 40. Its height depends on the hue:
  // 200 % 80 = 40 puts it at y = 130.
  context.arc(40 + 30 * time, 90 + (hue % 80), 40, 0, 2 * Math.PI)
  context.fill()
}
