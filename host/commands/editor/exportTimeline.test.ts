import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Layer, ManagedRuntime } from 'effect'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { EditorExportInput, ExportClip, ExportVisual } from '../../../common/editor'
import { readTracks } from '../../lib/media/tracks'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { FfmpegSidecar } from '../../services/FfmpegSidecar'
import { TaskState } from '../../services/TaskState'
import { exportTimeline } from './exportTimeline'

const runtime = ManagedRuntime.make(
  Layer.merge(FfmpegRunner.layer, TaskState.layer).pipe(
    Layer.provide(Layer.succeed(FfmpegSidecar, { ffmpegPath: 'ffmpeg', ffprobePath: 'ffprobe' })),
  ),
)

const WIDTH = 270
const HEIGHT = 480
/** Of all footage. */
const SOURCE_FPS = 30

type Colour = [red: number, green: number, blue: number]
/** What a video shows at a point, both from 0 to 1, in one of its pictures. */
type Footage = (x: number, y: number, picture: number) => Colour

/** Steep enough to show a shift by a few pixels. */
const wave = (at: number) => 40 + 160 * Math.abs(((at * 6) % 2) - 1)
/** The blue tells the pictures apart. */
const street: Footage = (x, y, picture) => [wave(x), wave(y), 30 + (picture % 4) * 50]
const GREEN: Colour = [0, 212, 0]
const isPerson = (x: number, y: number) => Math.hypot(x - 0.5, y - 0.5) < 0.3
const person: Footage = (x, y) => (isPerson(x, y) ? [200, 60 + 100 * y, 180] : GREEN)

let dir: string
const file = (name: string) => join(dir, name)
const ffmpeg = (args: string[], input?: Buffer) =>
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...args], { input, maxBuffer: 2 ** 30 })

const SOURCE = { width: 90, height: 160 }
function film(name: string, footage: Footage, pictures: number) {
  const pixels: number[] = []
  for (let picture = 0; picture < pictures; picture++) {
    for (let y = 0; y < SOURCE.height; y++) {
      for (let x = 0; x < SOURCE.width; x++) {
        pixels.push(...footage((x + 0.5) / SOURCE.width, (y + 0.5) / SOURCE.height, picture))
      }
    }
  }
  const raw = ['-f', 'rawvideo', '-pix_fmt', 'rgb24', '-s', `${SOURCE.width}x${SOURCE.height}`]
  ffmpeg([...raw, '-r', `${SOURCE_FPS}`, '-i', '-', '-crf', '5', file(name)], Buffer.from(pixels))
}

beforeAll(() => {
  dir = mkdtempSync(join(tmpdir(), "xuất 'phim' 100%, "))
  film('street.mp4', street, 75)
  film('person.mp4', person, 45)
  const red = 'color=red:s=120x40,format=rgba,pad=270:480:75:300:black@0'
  ffmpeg(['-f', 'lavfi', '-i', red, '-frames:v', '1', file('text.png')])
})
afterAll(async () => {
  await runtime.dispose()
  rmSync(dir, { recursive: true })
})

const clip = (given: Partial<ExportClip>): ExportClip => ({
  ...{ kind: 'video', input_path: '', in_sec: 0, start_sec: 0, duration_sec: 1, speed: 1 },
  ...{ fade_in_sec: 0, fade_out_sec: 0, ...given },
})
const visual = (given: Partial<ExportVisual> = {}): ExportVisual => ({
  ...{ draw_w: WIDTH, draw_h: HEIGHT, center_x: WIDTH / 2, center_y: HEIGHT / 2 },
  ...{ rotation_deg: 0, opacity: 1, z_order: 0, ...given },
})
const render = (input: Omit<EditorExportInput, 'width' | 'height'>) =>
  runtime.runPromise(exportTimeline('task', { width: WIDTH, height: HEIGHT, ...input }, () => {}))

const clamp01 = (value: number) => Math.min(1, Math.max(0, value))
const mix = (from: Colour, to: Colour, share: number) =>
  from.map((value, index) => value + ((to[index] ?? 0) - value) * share) as Colour

/** The picture of a video that is on in the middle of a frame. */
const pictureAt = (frame: number, fps: number, speed: number) =>
  Math.floor(((frame + 0.5) / fps) * speed * SOURCE_FPS)

/** What a point shows, worked out by hand. */
function expected(px: number, py: number, frame: number, fps: number) {
  const t = frame / fps
  const hasBegun = (second: number) => t > second - 1e-6

  // The street: Ken Burns at half strength, darker and paler.
  const zoom = 1 + 0.5 * (0.1 + 0.2 * (t / 2))
  const x = 0.5 + (px - WIDTH / 2 + 20 * (t / 2)) / zoom / WIDTH
  const y = 0.5 + (py - HEIGHT / 2 + 12.5 * (t / 2)) / zoom / HEIGHT
  const [red, green, blue] = street(x, y, pictureAt(frame, fps, 1.25))
  const light = 0.213 * red + 0.715 * green + 0.072 * blue
  let colour = mix([0, 0, 0], mix([light, light, light], [red, green, blue], 0.5), 0.9)

  // The person before a green wall slides in from the right.
  const slide = WIDTH * (1 - clamp01((t - 0.5) / 0.4)) ** 2
  const u = 0.5 + (px - 100 - slide) / 136
  const v = 0.5 + (py - 150) / 240
  const isOn = hasBegun(0.5) && !hasBegun(1.7)
  if (isOn && isPerson(u, v)) colour = mix(colour, person(u, v, 0), 0.8)

  // The text pops in about its own middle, and fades away.
  const popped = clamp01((t - 0.2) / 0.4)
  const scale = 1 - 0.45 * (1 - popped) * Math.cos(1.5 * Math.PI * popped)
  const isText = Math.abs(px - 135) < 60 * scale && Math.abs(py - 320) < 20 * scale
  if (hasBegun(0.2) && isText) colour = mix(colour, [255, 0, 0], clamp01((2 - t) / 0.5))
  return colour
}

const timeline = () => [
  clip({
    ...{ input_path: file('street.mp4'), duration_sec: 2, speed: 1.25 },
    visual: visual({
      motion: { kind: 'kenBurns', intensity: 0.5 },
      color: { brightness: 0.9, contrast: 1, saturation: 0.5, warmth: 0 },
    }),
  }),
  clip({
    ...{ input_path: file('person.mp4'), start_sec: 0.5, duration_sec: 1.2 },
    visual: visual({
      ...{ draw_w: 136, draw_h: 240, center_x: 100, center_y: 150, opacity: 0.8, z_order: 1 },
      chroma: { color: '#00d400', similarity: 0.15, blend: 0 },
      transition: { kind: 'slideLeft', duration_sec: 0.4 },
    }),
  }),
  clip({
    ...{ kind: 'image', png_b64: readFileSync(file('text.png'), 'base64') },
    ...{ start_sec: 0.2, duration_sec: 1.8, fade_out_sec: 0.5 },
    visual: visual({
      ...{ z_order: 2, pivot_y: 320 - HEIGHT / 2 },
      transition: { kind: 'pop', duration_sec: 0.4 },
    }),
  }),
]

const STEP = 8
const TOLERANCE = 14

test.each([25, 30, 60])('every picture is as it should be, with %i in a second', async (fps) => {
  const output_path = file(`${fps}.mp4`)
  expect(await render({ clips: timeline(), fps, output_path })).toMatchObject({ error: null })
  expect(await readTracks(output_path)).toEqual({ pictureSecs: 2, soundSecs: 2 })

  const rgb = ['-f', 'rawvideo', '-pix_fmt', 'rgb24', '-']
  const shown = ffmpeg(['-i', output_path, '-vf', 'scale=in_color_matrix=bt709', ...rgb])
  expect(shown.length).toBe(WIDTH * HEIGHT * 3 * fps * 2)
  const wrong: string[] = []
  for (let frame = 0; frame < fps * 2; frame++) {
    let misses = 0
    let points = 0
    for (let y = 3; y < HEIGHT; y += STEP) {
      for (let x = 3; x < WIDTH; x += STEP) {
        const at = ((frame * HEIGHT + y) * WIDTH + x) * 3
        const colour = expected(x + 0.5, y + 0.5, frame, fps)
        points++
        if (colour.some((part, index) => Math.abs(part - (shown[at + index] ?? 0)) > TOLERANCE)) {
          misses++
        }
      }
    }
    // Edges are soft.
    if (misses > points * 0.04) wrong.push(`${frame}: ${misses} of ${points}`)
  }
  expect(wrong).toEqual([])
})
