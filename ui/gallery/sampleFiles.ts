/*
 * Encodes eight short films and one voice file in the browser and spreads them over the paths that
 * a caller names, as entries in `hostState.files`. That set is made once and shared, so many paths
 * cost no more encoding than one. `makeLongFilm` stands apart and encodes anew on each call. Both
 * rely on `makeFile`, which joins a tone and any pictures into one WebM file.
 */
import {
  AudioBufferSource,
  BufferTarget,
  CanvasSource,
  Output,
  QUALITY_LOW,
  WebMOutputFormat,
} from 'mediabunny'
import { hostState } from './fakeHost'
import { sampleThumbnail } from './sampleThumbnail'

const SIZE = { width: 360, height: 640 }
const SECONDS = 3
const FILMS = 8

type File = { url: string; size: number }
/**
 * Holds the promise and not its result, so that calls that overlap wait for the same work instead
 * of starting it twice.
 */
let making: Promise<{ films: File[]; voice: File }> | undefined

/** Puts a few seconds of voice at each path of a sound, and one of a few videos at any other. */
export async function makeSampleFiles(paths: string[]): Promise<true> {
  making ??= makeFiles()
  const { films, voice } = await making
  for (const [index, path] of paths.entries()) {
    // Films repeat after eight: the path at index 8 shares the film of the first, as 8 % 8 = 0.
    // Sounds count in the index too.
    hostState.files.set(path, /\.(wav|mp3)$/.test(path) ? voice : (films[index % FILMS] as File))
  }
  return true
}

/** Twenty pictures one after the other, in a minute. */
export async function makeLongFilm(path: string): Promise<true> {
  const pictures = Array.from({ length: 20 }, (_, index) => sampleThumbnail(index))
  hostState.files.set(path, await makeFile(440, pictures))
  return true
}

async function makeFiles() {
  const pictures = Array.from({ length: FILMS }, (_, index) => sampleThumbnail(index))
  const films = await Promise.all(pictures.map((picture) => makeFile(440, [picture])))
  return { films, voice: await makeFile(2000) }
}

/** A tone, and a film that shows each of the pictures for some seconds. */
async function makeFile(hertz: number, pictures: string[] = []): Promise<File> {
  const target = new BufferTarget()
  const output = new Output({ format: new WebMOutputFormat(), target })
  const canvas = Object.assign(document.createElement('canvas'), SIZE)
  const film = new CanvasSource(canvas, { codec: 'vp8', bitrate: 500_000 })
  const sound = new AudioBufferSource({ codec: 'opus', bitrate: QUALITY_LOW })
  // Tracks have to be added before `start`. Without pictures there is no video track, and `film`
  // stays unused.
  if (pictures.length > 0) output.addVideoTrack(film)
  output.addAudioTrack(sound)
  await output.start()
  // The tone is as long as the film: 3 seconds for each picture, so 60 for twenty, and 3 when
  // there is none.
  await sound.add(await makeTone(hertz, SECONDS * Math.max(1, pictures.length)))
  for (const [index, picture] of pictures.entries()) {
    // Each picture starts where the last one ended: the one at index 2 starts at 6 seconds, and
    // its last frame at 8.5.
    await zoomIn(picture, canvas, film, index * SECONDS)
  }
  // The buffer is only filled once the output is finalized.
  await output.finalize()
  const file = new Blob([target.buffer as ArrayBuffer])
  return { url: URL.createObjectURL(file), size: file.size }
}

function makeTone(frequency: number, seconds: number) {
  const context = new OfflineAudioContext(1, seconds * 48_000, 48_000)
  const tone = new OscillatorNode(context, { frequency })
  tone.connect(new GainNode(context, { gain: 0.3 })).connect(context.destination)
  tone.start()
  return context.startRendering()
}

async function zoomIn(url: string, canvas: HTMLCanvasElement, film: CanvasSource, start: number) {
  const picture = Object.assign(new Image(), { src: url })
  await picture.decode()
  const context = canvas.getContext('2d') as CanvasRenderingContext2D
  for (let second = 0; second < SECONDS; second += 0.5) {
    const scale = 1 + second / 10
    context.drawImage(picture, 0, 0, SIZE.width * scale, SIZE.height * scale)
    await film.add(start + second, 0.5)
  }
}
