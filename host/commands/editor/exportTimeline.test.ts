/*
 * Renders small timelines with real FFmpeg, decodes the results to raw pixels, picture numbers,
 * samples or click times, and compares these with values worked out apart from the exporter.
 * Generated sources and outputs lie in one temporary folder, which is set before the first test
 * and removed after the last. Clips are built from defaults plus what a test is about, then go
 * through a shared render call. A failure comes back as an answer, not as a rejection, so a test
 * has to look at the error field. One runtime serves them all, which lets a test cancel the very
 * task that an export is working on.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { Layer, ManagedRuntime } from 'effect'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import type {
  EditorExportInput,
  EditorExportProgress,
  ExportClip,
  ExportVisual,
} from '../../../common/editor'
import { DEFAULT_CHROMA_KEY } from '../../../common/editor/chroma'
import { framesOf, pictureSecAt } from '../../../common/editor/frames'
import {
  click,
  clickTimes,
  ffmpeg,
  makeChangingFilm,
  numberedPictures,
  OLD_FILM,
  pictureNumbers,
  x264,
} from '../../../tests/support/clips'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { readTracks } from '../../lib/media/tracks'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { TaskState } from '../../services/TaskState'
import { exportTimeline } from './exportTimeline'

/**
 * Shared by exports and by the cancelling test: both have to see the same TaskState, or a cancel
 * would reach no running task. It lives until afterAll disposes of it.
 */
const runtime = ManagedRuntime.make(
  Layer.merge(FfmpegRunner.layer, TaskState.layer).pipe(Layer.provide(installedFfmpeg)),
)

/**
 * Three times the size of the generated footage, so one pixel of a source covers three by three of
 * the canvas.
 */
const WIDTH = 270
const HEIGHT = 480
/** Of all footage. */
const SOURCE_FPS = 30

/**
 * Channels run from 0 to 255. Values may be fractions, as they are compared within a tolerance.
 */
type Colour = [red: number, green: number, blue: number]
/** What a video shows at a point, both from 0 to 1, in one of its pictures. */
type Footage = (x: number, y: number, picture: number) => Colour

/** Steep enough to show a shift by a few pixels. */
const wave = (at: number) => 40 + 160 * Math.abs(((at * 6) % 2) - 1)
/** The blue tells the pictures apart. */
const street: Footage = (x, y, picture) => [wave(x), wave(y), 30 + (picture % 4) * 50]
/**
 * The same colour as the `#00d400` that the timeline keys out, since 0xd4 is 212. Change both
 * together.
 */
const GREEN: Colour = [0, 212, 0]
/**
 * A circle in shares of the picture, so an ellipse in pixels: drawn at 136 by 240, it reaches 40.8
 * to the sides and 72 up and down.
 */
const isPerson = (x: number, y: number) => Math.hypot(x - 0.5, y - 0.5) < 0.3
const person: Footage = (x, y) => (isPerson(x, y) ? [200, 60 + 100 * y, 180] : GREEN)

/**
 * Set in beforeAll, so `file` may be called within tests and hooks, but not while the tests are
 * being collected.
 */
let dir: string
const file = (name: string) => join(dir, name)

const SOURCE = { width: 90, height: 160 }
async function film(name: string, footage: Footage, pictures: number) {
  // Rows from the top, three bytes a pixel, one picture after another, as rawvideo with rgb24
  // expects them. Points are taken at the middle of each source pixel, which is also where
  // `expected` looks at the canvas.
  const pixels: number[] = []
  for (let picture = 0; picture < pictures; picture++) {
    for (let y = 0; y < SOURCE.height; y++) {
      for (let x = 0; x < SOURCE.width; x++) {
        pixels.push(...footage((x + 0.5) / SOURCE.width, (y + 0.5) / SOURCE.height, picture))
      }
    }
  }
  // Raw pixels carry neither size nor rate, so the command has to name both ahead of the input.
  // The low CRF keeps losses small, as colours are compared later.
  const raw = file(`${name}.raw`)
  writeFileSync(raw, Buffer.from(pixels))
  const format = ['-f', 'rawvideo', '-pix_fmt', 'rgb24', '-s', `${SOURCE.width}x${SOURCE.height}`]
  await ffmpeg(...format, '-r', `${SOURCE_FPS}`, '-i', raw, ...x264, '-crf', '5', file(name))
}

beforeAll(async () => {
  // Spaces, quotes, a comma, a percent sign and a letter beyond ASCII all have a meaning or a risk
  // in filter graphs, file lists or patterns. With them in the folder's name, every path made by
  // `file` tests the quoting.
  dir = mkdtempSync(join(tmpdir(), "xuất 'phim' 100%, "))
  // A red box of 120 by 40 at 75, 300 on a clear canvas, so its middle is at 135, 320. `expected`
  // and the `pivot_y` of the timeline rely on this.
  const red = 'color=red:s=120x40,format=rgba,pad=270:480:75:300:black@0'
  await Promise.all([
    film('street.mp4', street, 75),
    film('person.mp4', person, 45),
    ffmpeg('-f', 'lavfi', '-i', red, '-frames:v', '1', file('text.png')),
  ])
})
// The cancelling test points TMPDIR elsewhere, which must not last into another test.
afterEach(() => vi.unstubAllEnvs())
// The runtime goes first, so that nothing it holds is still at work in the folder when that is
// deleted.
afterAll(async () => {
  await runtime.dispose()
  rmSync(dir, { recursive: true })
})

/**
 * A second of video from its beginning at normal speed; what is given overrides that. There is no
 * `visual` by default, so a clip that should be seen has to bring one.
 */
const clip = (given: Partial<ExportClip>): ExportClip => ({
  kind: 'video',
  input_path: '',
  in_sec: 0,
  start_sec: 0,
  duration_sec: 1,
  speed: 1,
  fade_in_sec: 0,
  fade_out_sec: 0,
  ...given,
})
/**
 * Fills the canvas exactly: unrotated, opaque and on the lowest level.
 */
const visual = (given: Partial<ExportVisual> = {}): ExportVisual => ({
  draw_w: WIDTH,
  draw_h: HEIGHT,
  center_x: WIDTH / 2,
  center_y: HEIGHT / 2,
  rotation_deg: 0,
  opacity: 1,
  z_order: 0,
  ...given,
})
/**
 * Stands in for the page that draws photos. The photos used here are meant to be read by FFmpeg
 * itself, so a call would be a surprise.
 */
const noPage = () => Promise.reject(new Error('There is no page'))
/**
 * Keeps the canvas at the size that the pixel arithmetic below assumes. Tests that need progress
 * or another canvas call `exportTimeline` themselves.
 */
const render = (input: Omit<EditorExportInput, 'width' | 'height'>) =>
  runtime.runPromise(
    exportTimeline('task', { width: WIDTH, height: HEIGHT, ...input }, () => {}, noPage),
  )

const clamp01 = (value: number) => Math.min(1, Math.max(0, value))
/**
 * A share of 0 gives `from`, 1 gives `to`. Nothing is rounded, so several mixes in a row add no
 * error.
 */
const mix = (from: Colour, to: Colour, share: number) =>
  from.map((value, index) => value + ((to[index] ?? 0) - value) * share) as Colour

/** The picture of a video that is on in the middle of a frame. */
const pictureAt = (frame: number, fps: number, speed: number) =>
  Math.floor(((frame + 0.5) / fps) * speed * SOURCE_FPS)

/** After these come some films of one picture each. */
const LONG_SECS = 2
/**
 * Each lasts a single frame, which makes a cut that is off by one frame show at once.
 */
const SHORT_FILMS = 5

/** What a point shows, worked out by hand. */
function expected(px: number, py: number, frame: number, fps: number) {
  // Counts from the first short film. With 25 in a second, frame 52 is number 2 and has to show
  // picture 2 of the street, with a blue of 30 + 2 * 50 = 130.
  const shortFilm = frame - LONG_SECS * fps
  if (shortFilm >= 0) return street(px / WIDTH, py / HEIGHT, shortFilm)

  // The beginning of the frame. The small allowance in `hasBegun` keeps rounding from moving a
  // border: with 30 in a second, frame 51 is at 1.7, where the person has to be gone already.
  const t = frame / fps
  const hasBegun = (second: number) => t > second - 1e-6

  // The street: Ken Burns at half strength, darker and paler.
  const zoom = 1 + 0.5 * (0.1 + 0.2 * (t / 2))
  // Goes backwards, from a point of the canvas to the share of the source that is seen there.
  // After one second the zoom is 1.1 and the shift 10 pixels, so the middle of the canvas shows x
  // = 0.5 + 10 / 1.1 / 270, about 0.534.
  const x = 0.5 + (px - WIDTH / 2 + 20 * (t / 2)) / zoom / WIDTH
  const y = 0.5 + (py - HEIGHT / 2 + 12.5 * (t / 2)) / zoom / HEIGHT
  // The source runs at 1.25 times its speed. With 25 in a second, frame 10 has its middle at 0.42
  // seconds, which is 15.75 pictures into the source, so picture 15 is on.
  const [red, green, blue] = street(x, y, pictureAt(frame, fps, 1.25))
  // The BT.709 weights of brightness. A saturation of 0.5 is halfway between this grey and the
  // colour, and a brightness of 0.9 is that mixed with a tenth of black.
  const light = 0.213 * red + 0.715 * green + 0.072 * blue
  let colour = mix([0, 0, 0], mix([light, light, light], [red, green, blue], 0.5), 0.9)

  // The person before a green wall slides in from the right.
  const slide = WIDTH * (1 - clamp01((t - 0.5) / 0.4)) ** 2
  // Takes the clip's middle at 100, 150 and its size of 136 by 240 back to shares. Halfway through
  // the slide, at 0.7 seconds, a quarter of the canvas width is left to go: 67.5 pixels.
  const u = 0.5 + (px - 100 - slide) / 136
  const v = 0.5 + (py - 150) / 240
  // The start counts as on and the end as off: with 30 in a second that is frames 15 to 50.
  // Outside the ellipse nothing is mixed in, since the green has to be gone.
  const isOn = hasBegun(0.5) && !hasBegun(1.7)
  if (isOn && isPerson(u, v)) colour = mix(colour, person(u, v, 0), 0.8)

  // The text pops in about its own middle, and fades away.
  const popped = clamp01((t - 0.2) / 0.4)
  // Begins at 0.55 of the size, reaches the full size after a third of the time, overshoots to
  // 1.15 after two thirds and settles at 1.
  const scale = 1 - 0.45 * (1 - popped) * Math.cos(1.5 * Math.PI * popped)
  const isText = Math.abs(px - 135) < 60 * scale && Math.abs(py - 320) < 20 * scale
  // Full red until 1.5 seconds, then less and less until the text ends at 2: at 1.75 it is half
  // mixed in.
  if (hasBegun(0.2) && isText) colour = mix(colour, [255, 0, 0], clamp01((2 - t) / 0.5))
  return colour
}

/**
 * The scene that `expected` works out; a change to one needs the same change in the other. It is a
 * function because it reads a file that exists only after beforeAll, and because the short films
 * depend on the frame rate. The text's `pivot_y` of 80 puts the centre of its pop at the box
 * rather than at the middle of the canvas.
 */
const timeline = (fps: number) => [
  clip({
    input_path: file('street.mp4'),
    duration_sec: 2,
    speed: 1.25,
    visual: visual({
      motion: { kind: 'kenBurns', intensity: 0.5 },
      color: { brightness: 0.9, contrast: 1, saturation: 0.5, warmth: 0 },
    }),
  }),
  clip({
    input_path: file('person.mp4'),
    start_sec: 0.5,
    duration_sec: 1.2,
    visual: visual({
      draw_w: 136,
      draw_h: 240,
      center_x: 100,
      center_y: 150,
      opacity: 0.8,
      z_order: 1,
      chroma: { color: '#00d400', similarity: 0.15, blend: 0 },
      transition: { kind: 'slideLeft', duration_sec: 0.4 },
    }),
  }),
  clip({
    kind: 'image',
    png_b64: readFileSync(file('text.png'), 'base64'),
    start_sec: 0.2,
    duration_sec: 1.8,
    fade_out_sec: 0.5,
    visual: visual({
      z_order: 2,
      pivot_y: 320 - HEIGHT / 2,
      transition: { kind: 'pop', duration_sec: 0.4 },
    }),
  }),
  ...Array.from({ length: SHORT_FILMS }, (_, number) =>
    clip({
      input_path: file('street.mp4'),
      in_sec: number / SOURCE_FPS,
      duration_sec: 1 / fps,
      start_sec: LONG_SECS + number / fps,
      visual: visual(),
    }),
  ),
]

/**
 * Answers three bytes a pixel, row by row, with the frames end to end. The matrix is named so that
 * FFmpeg doesn't choose one by itself, which would shift the colours.
 */
async function rgbOf(path: string) {
  const rgb = ['-f', 'rawvideo', '-pix_fmt', 'rgb24', '-']
  return ffmpeg('-i', path, '-vf', 'scale=in_color_matrix=bt709', ...rgb)
}

/**
 * Beginning at 3, this gives 34 points across and 60 down, so 2040 in a frame. A frame may miss
 * 122 of them before it counts as wrong.
 */
const STEP = 8
/**
 * For each channel. A neighbouring picture differs by at least 50 in blue, and by about 24 even
 * where the street is paler and darker, so a wrong picture still exceeds this.
 */
const TOLERANCE = 14

test.each([25, 30, 60])('every picture is as it should be, with %i in a second', async (fps) => {
  const output_path = file(`${fps}.mp4`)
  expect(await render({ clips: timeline(fps), fps, output_path })).toMatchObject({ error: null })
  // With 25 in a second that makes 55 frames, the five short films included.
  const frames = LONG_SECS * fps + SHORT_FILMS
  const secs = expect.closeTo(frames / fps)
  expect(await readTracks(output_path)).toEqual({ pictureSecs: secs, soundSecs: secs })

  const shown = await rgbOf(output_path)
  // Has to hold before pixels are compared, since one frame too many or too few would shift what
  // follows it.
  expect(shown.length).toBe(WIDTH * HEIGHT * 3 * frames)
  // Gathers the bad frames instead of stopping at the first, as their numbers tell whether a cut,
  // a motion or everything is off.
  const wrong: string[] = []
  for (let frame = 0; frame < frames; frame++) {
    let misses = 0
    let points = 0
    for (let y = 3; y < HEIGHT; y += STEP) {
      for (let x = 3; x < WIDTH; x += STEP) {
        const at = ((frame * HEIGHT + y) * WIDTH + x) * 3
        const colour = expected(x + 0.5, y + 0.5, frame, fps)
        points++
        // One channel that is too far off is enough to make the point a miss.
        if (colour.some((part, index) => Math.abs(part - (shown[at + index] ?? 0)) > TOLERANCE)) {
          misses++
        }
      }
    }
    // Edges are soft, how soft depends on the number of cores that encode.
    if (misses > points * 0.06) wrong.push(`${frame}: ${misses} of ${points}`)
  }
  expect(wrong).toEqual([])
})

/**
 * Arguments for one second of a single colour, in the size and rate of the other footage. The
 * format decides whether the film can be transparent.
 */
const plain = (colour: string, format = 'yuv420p') => {
  const source = `color=${colour}:s=90x160:r=30:d=1,format=${format}`
  return ['-f', 'lavfi', '-i', source]
}
/**
 * Marks a film as HDR: arib-std-b67 is FFmpeg's name for the HLG curve, and bt2020 the wide
 * colours that go with it.
 */
const HLG = '-color_trc arib-std-b67 -color_primaries bt2020 -colorspace bt2020nc'.split(' ')

test('films of every kind look as they should', async () => {
  type Kind = [source: string[], clip: Partial<ExportClip>, looks: Partial<ExportVisual>]
  // The frozen moment is the middle of picture 10, well away from its borders. The clip is
  // reversed as well, which must not change what a still shows.
  const frozen: Kind = [
    [...numberedPictures(0), ...x264],
    { freeze: { source_sec: 10.5 / 30 }, reverse: true },
    {},
  ]
  // White that can't be seen at all, so the black of the canvas is expected and not white.
  const transparent: Kind = [[...plain('white@0', 'argb'), '-c:v', 'qtrle'], {}, {}]
  const hdr: Kind = [[...plain('0xbfbfbf'), ...x264, ...HLG], {}, {}]
  const darkAtTheEdges: Kind = [
    [...plain('white'), ...x264],
    {},
    { fx: { kind: 'vignette', intensity: 0.5 }, motion: { kind: 'zoomIn', intensity: 1 } },
  ]
  const make = async ([source, given, looks]: Kind, index: number) => {
    const input_path = file(`kind ${index}.mov`)
    await ffmpeg(...source, input_path)
    // Three frames for each kind, one kind after the other.
    const times = { start_sec: index / 10, duration_sec: 0.1 }
    return clip({ input_path, ...times, ...given, visual: visual(looks) })
  }
  const clips = await Promise.all([frozen, transparent, hdr, darkAtTheEdges].map(make))
  const output_path = file('kinds.mp4')
  expect(await render({ clips, output_path })).toMatchObject({ error: null })

  const shown = await rgbOf(output_path)
  // The red of the top left pixel in the last of a clip's three frames. One channel will do, as
  // the expected colours are greys; the corner is where a vignette is darkest.
  const lastCorner = (index: number) => shown[(index * 3 + 2) * WIDTH * HEIGHT * 3]
  // In the order of the clips. A precision of -1 allows a difference of less than 5.
  const greys = [47, 0, 214, 174].map((grey) => expect.closeTo(grey, -1))
  expect(clips.map((_, index) => lastCorner(index))).toEqual(greys)
})

test('a text stays above films that change their size, and above photos with another one behind them', async () => {
  const [shrinking, growing, photo] = [file('shrinking.ts'), file('growing.ts'), file('phone.jpg')]
  const drawn = ['color=lime:s=90x160', 'color=gray:s=30x40,format=gray'].map((picture) =>
    ffmpeg('-f', 'lavfi', '-i', picture, '-frames:v', '1', '-f', 'mjpeg', '-'),
  )
  // Two whole JPEGs in one file. The second is smaller and has no colour, so if it were taken for
  // a further picture, size and format would change under the text.
  writeFileSync(photo, Buffer.concat(await Promise.all(drawn)))
  await makeChangingFilm(shrinking, '64x36', '32x18')
  await makeChangingFilm(growing, '32x18', '64x36')
  // The index serves as the start, so each of the three is on for one second.
  const below = [shrinking, growing, photo].map((input_path, start_sec) => {
    const kind = input_path === photo ? 'image' : 'video'
    return clip({ kind, input_path, start_sec, visual: visual() })
  })
  const png_b64 = readFileSync(file('text.png'), 'base64')
  const looks = visual({ z_order: 1 })
  const text = clip({ kind: 'image', png_b64, duration_sec: below.length, visual: looks })
  const output_path = file('text above.mp4')
  expect(await render({ clips: [...below, text], output_path })).toMatchObject({ error: null })

  const shown = await rgbOf(output_path)
  // The last frame of each second, when a film has long changed its size. At a height of 100 only
  // the lower clip is seen, and 320 is the middle of the red box.
  const lastColours = (index: number) =>
    [100, 320].map((y) => {
      const at = 3 * ((30 * index + 29) * WIDTH * HEIGHT + y * WIDTH + WIDTH / 2)
      return [...shown.subarray(at, at + 3)]
    })
  const [green, red] = [
    [0, 255, 0],
    [255, 0, 0],
  ].map((colour) => colour.map((part) => expect.closeTo(part, -1)))
  expect(below.map((_, index) => lastColours(index))).toEqual(below.map(() => [green, red]))
})

test('what lies below a transparent film shines through it, but nothing that is hidden', async () => {
  // A box of thin white above a black one, and around them white that isn't seen.
  const [thin, black] = [20, 100].map((top) => `between(X,20,69)*between(Y,${top},${top + 39})`)
  // Outside the boxes alpha is 0 while the brightness stays at 235, which is white. In the thin
  // box alpha is 128, about half, and in the black one 235 - 219 = 16 at full alpha.
  const boxes = `geq=lum='235-219*${black}':cb=128:cr=128:a='128*${thin}+255*${black}'`
  // VP8 begins anew after these pictures, but not with what is transparent.
  const others = 'testsrc2=s=90x160:r=30:d=0.5,format=yuva420p'
  // Half a second of opaque pictures comes first, so a clip from 0.6 on lies in the part with the
  // boxes and can't be reached from the film's very first picture.
  const film = `${others}[a];color=white:s=90x160:r=30:d=0.5,format=yuva420p,${boxes}[b];[a][b]concat`
  // FFmpeg's VP8 encoder can't write transparency while alternate reference frames are on.
  const vpx = ['-auto-alt-ref', '0', '-b:v', '2M', '-pix_fmt', 'yuva420p']
  const codecs = {
    'vp8.webm': ['-c:v', 'libvpx', ...vpx],
    'vp9.webm': ['-c:v', 'libvpx-vp9', ...vpx],
    'prores.mov': ['-c:v', 'prores_ks', '-profile:v', '4444', '-pix_fmt', 'yuva444p10le'],
    'animation.mov': ['-c:v', 'qtrle', '-pix_fmt', 'argb'],
  }
  // Played as it is, reversed and rotated, since each of these has to keep the alpha.
  const uses: [given: Partial<ExportClip>, looks: Partial<ExportVisual>][] = [
    [{}, {}],
    [{ reverse: true }, {}],
    [{}, { rotation_deg: 10 }],
  ]
  const clips = await Promise.all(
    Object.entries(codecs).map(async ([name, codec], index) => {
      const input_path = file(name)
      await ffmpeg('-f', 'lavfi', '-i', film, ...codec, input_path)
      return uses.map(([given, looks], use) => {
        // Three frames for each pair of codec and use: the third codec played backwards has index
        // 2 and use 1, so it starts at 0.7.
        const start_sec = (index * uses.length + use) / 10
        const times = { in_sec: 0.6, start_sec, duration_sec: 0.1 }
        return clip({ ...given, ...times, input_path, visual: visual({ ...looks, z_order: 1 }) })
      })
    }),
  )
  const shown = clips.flat()
  const below = file('grey and black.mp4')
  const greyAbove = 'color=black:s=90x160:r=30:d=2,drawbox=0:0:90:80:gray:fill'
  await ffmpeg('-f', 'lavfi', '-i', greyAbove, ...x264, below)
  const lowest = clip({ input_path: below, duration_sec: shown.length / 10, visual: visual() })
  const output_path = file('seen through.mp4')
  expect(await render({ clips: [lowest, ...shown], output_path })).toMatchObject({ error: null })

  const pixels = await rgbOf(output_path)
  // Bytes in half a frame, so `2 * half` steps over a whole one.
  const half = (3 * WIDTH * HEIGHT) / 2
  const seen = shown.map((_, index) => {
    // The middle one of a clip's three frames.
    const start = 2 * half * (3 * index + 1)
    const above = pixels.subarray(start, start + half)
    // Begins 24 rows below the middle, past the soft edge between grey and black.
    const inBlack = pixels.subarray(start + 1.1 * half, start + 2 * half)
    return {
      above: above.reduce((sum, part) => sum + part) / half,
      inBlack: inBlack.reduce((most, part) => Math.max(most, part)),
    }
  })
  // The grey is 128, and half-transparent white lifts it to about 192. The box covers 50 * 40 of
  // 90 * 80 pixels, so the average is 128 + 64 * 0.28, some 146. In the black half, hidden white
  // that came through would raise the maximum.
  const asMeant = { above: expect.closeTo(145, -1), inBlack: expect.closeTo(0, -1) }
  expect(seen).toEqual(shown.map(() => asMeant))
})

test('a blur brings nothing back of a background that was removed', async () => {
  const input_path = file('box.mp4')
  const box = 'color=0x00d400:s=90x160:r=30:d=0.1,drawbox=20:40:50:80:white:fill'
  await ffmpeg('-f', 'lavfi', '-i', box, ...x264, '-crf', '5', input_path)
  const looks = { chroma: DEFAULT_CHROMA_KEY, fx: { kind: 'blur', intensity: 1 } } as const
  const output_path = file('blurred box.mp4')
  const clips = [clip({ input_path, duration_sec: 0.1, visual: visual(looks) })]
  expect(await render({ clips, output_path })).toMatchObject({ error: null })

  const shown = (await rgbOf(output_path)).subarray(0, 3 * WIDTH * HEIGHT)
  // Red stands for the white box, as the green has none of it. Green beyond red stands for the
  // background, as white has equal parts of both.
  let [brightest, greenest] = [0, 0]
  for (let at = 0; at < shown.length; at += 3) {
    const [red = 0, green = 0] = shown.subarray(at, at + 2)
    brightest = Math.max(brightest, red)
    greenest = Math.max(greenest, green - red)
  }
  // Shows that the box is still there, since an empty picture would pass the check for green.
  expect(brightest).toBeGreaterThan(240)
  expect(greenest).toBeLessThan(20)
})

test.each([
  ['of an old encoder', OLD_FILM],
  ['without an index', 'camera.mts'],
  ['of a live stream', 'stream.flv'],
])('a film %s that was cut anywhere shows each of its pictures once', async (_, name) => {
  // The table is read before `dir` is set, so it holds bare names that are completed here. An
  // absolute path stays as it is.
  const input_path = resolve(dir, name)
  if (name !== OLD_FILM) {
    // B-frames are stored in another order than they are shown, which makes it harder to find the
    // right picture at a cut.
    const outOfOrder = [...x264, '-crf', '5', '-bf', '2']
    await ffmpeg(...numberedPictures(0, { pictures: 45 }), ...outOfOrder, input_path)
  }
  const output_path = file('cut.mp4')
  const asStored = { draw_w: 32, draw_h: 32 }
  // Cuts at pictures 10 and 24 give clips of 10, 14 and 21 pictures.
  const cuts = [0, 10, 24, 45].map((picture) => picture / SOURCE_FPS)
  const clips = cuts.slice(1).map((end, index) => {
    const start = cuts[index] as number
    // Source and timeline run in step, so frame n has to show picture n. A picture repeated or
    // dropped at a cut breaks the row of numbers.
    const times = { in_sec: start, start_sec: start, duration_sec: end - start }
    return clip({ input_path, ...times, visual: visual(asStored) })
  })
  expect(await render({ clips, output_path })).toMatchObject({ error: null })
  expect(await pictureNumbers(output_path)).toEqual(Array.from({ length: 45 }, (_, at) => at))
})

test('a film whose clock ticks once a picture plays as any other', async () => {
  const [fine, coarse] = [file('fine.mp4'), file('coarse.mp4')]
  await ffmpeg(...numberedPictures(0, { pictures: 45 }), ...x264, fine)
  // Copies the same pictures, but with a time base of a thirtieth of a second, so no time between
  // two pictures can be written down.
  await ffmpeg('-i', fine, '-c', 'copy', '-video_track_timescale', `${SOURCE_FPS}`, coarse)
  const shown = (input_path: string) => {
    const times = { in_sec: 0.35, duration_sec: 0.6, speed: 1.5 }
    const output_path = `${input_path} faster.mp4`
    const clips = [clip({ input_path, ...times, visual: visual() })]
    return render({ clips, output_path }).then(() => pictureNumbers(output_path))
  }
  // The clip starts 10.5 pictures in and moves on by 1.5 a frame: 11.25, 12.75 and 14.25 give
  // pictures 11, 12 and 14.
  const inTheMiddle = (frame: number) => Math.floor(0.35 * SOURCE_FPS + (frame + 0.5) * 1.5)
  const numbers = Array.from({ length: 18 }, (_, frame) => inTheMiddle(frame))
  expect([await shown(fine), await shown(coarse)]).toEqual([numbers, numbers])
})

type Shown = Parameters<typeof pictureSecAt>[0]

test('each frame shows the picture that the preview finds for it', async () => {
  const film = file('numbered.mp4')
  await ffmpeg(...numberedPictures(0, { pictures: 45 }), ...x264, film)
  // Each starts where the one before ends. Some borders fall between two frames, as 0.35 seconds
  // are 10.5 frames, so both sides have to agree on who gets that frame.
  const shown: Shown[] = [
    { startSec: 0, durationSec: 0.35, inSec: 0.1, speed: 1 },
    { startSec: 0.35, durationSec: 0.35, inSec: 0.45, speed: 1 },
    { startSec: 0.7, durationSec: 0.5, inSec: 0.2, speed: 1.35 },
    { startSec: 1.2, durationSec: 1.013, inSec: 0.3, speed: 1, reverse: true },
    { startSec: 2.213, durationSec: 0.4, inSec: 0.11, speed: 2.5, reverse: true },
    { startSec: 2.613, durationSec: 0.2, inSec: 0, speed: 1, freeze: { sourceSec: 0.52 } },
  ]
  const clips = shown.map(({ startSec, durationSec, inSec, freeze, ...own }) =>
    clip({
      ...own,
      input_path: film,
      in_sec: inSec,
      start_sec: startSec,
      duration_sec: durationSec,
      visual: visual(),
      ...(freeze && { freeze: { source_sec: freeze.sourceSec } }),
    }),
  )
  const output_path = file('found.mp4')
  expect(await render({ clips, output_path })).toMatchObject({ error: null })
  // The tiny addition keeps a time right at the start of a picture from being rounded down to the
  // one before.
  const found = shown.flatMap((one) => {
    const { first, end } = framesOf(one)
    return Array.from({ length: end - first }, (_, at) =>
      Math.floor(pictureSecAt(one, first + at) * SOURCE_FPS + 1e-3),
    )
  })
  expect(await pictureNumbers(output_path)).toEqual(found)
})

test('a clip goes on as if it had been seen all the time where another one covered it', async () => {
  const film = file('covered.mp4')
  await ffmpeg(...numberedPictures(0, { pictures: 30 }), ...x264, film)
  // Frames 3 to 5 and 15 to 17. A clip that began anew at each stretch would show 0, 1, 2 there.
  // What is on in between isn't checked.
  const seen = [
    { start_sec: 0.1, end_sec: 0.2 },
    { start_sec: 0.5, end_sec: 0.6 },
  ]
  const covered = clip({ input_path: film, duration_sec: 0.6, visual: visual({ seen }) })
  const output_path = file('uncovered.mp4')
  expect(await render({ clips: [covered], output_path })).toMatchObject({ error: null })
  const numbers = await pictureNumbers(output_path)
  expect([numbers.slice(3, 6), numbers.slice(15)]).toEqual([
    [3, 4, 5],
    [15, 16, 17],
  ])
})

const SAMPLE_RATE = 48_000

/**
 * Keeps the left channel alone, as floats of four bytes, at one rate whatever the file has.
 */
const leftOf = (path: string) =>
  ffmpeg('-i', path, '-af', 'pan=mono|c0=c0', '-ar', `${SAMPLE_RATE}`, '-f', 'f32le', '-')

/** How loud a tone is, between two seconds of a sound. */
function loudness(samples: Buffer, hertz: number, from: number, to: number) {
  const first = Math.round(from * SAMPLE_RATE)
  const count = Math.round(to * SAMPLE_RATE) - first
  // Compares the sound with a cosine and a sine of the tone, so its phase doesn't matter. The
  // result is the amplitude: `0.4*sin` gives 0.4. Spans should hold whole periods of the tone.
  let [x, y] = [0, 0]
  for (let at = first; at < first + count; at++) {
    const angle = (2 * Math.PI * hertz * at) / SAMPLE_RATE
    x += samples.readFloatLE(at * 4) * Math.cos(angle)
    y += samples.readFloatLE(at * 4) * Math.sin(angle)
  }
  return (2 * Math.hypot(x, y)) / count
}

const sound = (name: string, given: Partial<ExportClip> = {}) =>
  clip({ kind: 'audio', input_path: file(name), audio: {}, ...given })

test('music gives way while somebody speaks', async () => {
  await ffmpeg(
    ...['-f', 'lavfi', '-i', "aevalsrc='0.4*sin(400*2*PI*t)':d=4:s=48000"],
    ...['-f', 'lavfi', '-i', "aevalsrc='0.5*sin(1000*2*PI*t)':d=4:s=44100"],
    ...['-map', '0', file('music.wav'), '-map', '1', file('voice.wav')],
  )
  const output_path = file('mix.wav')
  // The timeline lasts 3.5 seconds, as long as the music. The voice speaks from 1 to 2.
  const clips = [
    sound('voice.wav', { in_sec: 5 }), // where it has ended already
    sound('music.wav', { duration_sec: 3.5, audio: { volume: 0.5, duck: true } }),
    sound('voice.wav', { start_sec: 1 }),
  ]
  expect(await render({ clips, output_path, format: 'wav' })).toMatchObject({ error: null })
  expect(await readTracks(output_path)).toEqual({ pictureSecs: null, soundSecs: 3.5 })

  const left = await leftOf(output_path)
  // Nobody speaks yet, so this is 0.4 at a volume of 0.5.
  expect(loudness(left, 400, 0.5, 0.9)).toBeCloseTo(0.2)
  // The voice is ten times as loud as what leaves the music alone; an eighth of that remains, in decibels.
  expect(loudness(left, 400, 1.2, 1.9)).toBeCloseTo(0.2 * 10 ** (1 / 8 - 1))
  expect(loudness(left, 1000, 1.2, 1.9)).toBeCloseTo(0.5)
  // A second after the voice has ended, the music has to be back at its old level.
  expect(loudness(left, 400, 3, 3.4)).toBeCloseTo(0.2)
})

const heard = (start_sec: number, end_sec: number) => ({ start_sec, end_sec })

test('sounds are heard when they should be, also beside a picture', async () => {
  // The offset applies to the input that follows it, so the sound begins half a second after the
  // picture.
  const late = [...numberedPictures(0), '-itsoffset', '0.5', ...click(0.5), ...x264]
  const stream = [...numberedPictures(0), ...click(0.8), ...x264, '-bf', '2', '-ar', '44100']
  await Promise.all([
    ffmpeg(...click(1), file('click.wav')),
    ffmpeg(...late, file('late.mp4')),
    ffmpeg(...stream, file('stream.flv')),
  ])
  const output_path = file('clicks.mp4')
  // The click lies 0.1 into its sound. Double speed brings it to 1.05, half speed to 5.2, and the
  // late track to 3 + 0.5 + 0.1 = 3.6. Cut at 0.55 and played at a quarter, the late click at 0.6
  // comes after 0.05 / 0.25 = 0.2 seconds.
  const clips = [
    sound('click.wav'),
    sound('click.wav', { start_sec: 1, duration_sec: 0.5, speed: 2 }),
    sound('click.wav', { start_sec: 2, reverse: true }),
    sound('late.mp4', { start_sec: 3 }),
    sound('click.wav', { start_sec: 4, audio: { denoise: true, enhance: true } }),
    sound('click.wav', { start_sec: 5, duration_sec: 2, speed: 0.5 }),
    sound('late.mp4', { in_sec: 0.55, start_sec: 7, duration_sec: 1, speed: 0.25 }),
    sound('stream.flv', { start_sec: 8 }),
    sound('click.wav', { start_sec: 9, audio: { heard: [heard(9, 9.05), heard(9.2, 10)] } }),
    sound('click.wav', { start_sec: 10, audio: { heard: [heard(10.05, 11)] } }),
  ]
  expect(await render({ clips, output_path })).toMatchObject({ error: null })
  const found = await clickTimes(output_path)
  const times = [0.1, 1.05, 2.88, 3.6, 4.1].map((time) => expect.closeTo(time))
  // Played slower, a sound is stretched by up to some 30 milliseconds.
  const stretched = [5.2, 7.2].map((time) => expect.closeTo(time, 1))
  const last = [expect.closeTo(8.1, 1), expect.closeTo(10.1)] // another one covers that at 9.1
  expect(found).toEqual([...times, ...stretched, ...last])
})

test('of many sounds each is heard when it should be', async () => {
  await ffmpeg(...click(0.2), file('short.wav'))
  const output_path = file('many clicks.wav')
  // Thirteen seconds of sounds without a gap, the last four of which also give way to others.
  const clips = Array.from({ length: 65 }, (_, number) =>
    sound('short.wav', { start_sec: number / 5, duration_sec: 0.2, audio: { duck: number > 60 } }),
  )
  expect(await render({ clips, output_path, format: 'wav' })).toMatchObject({ error: null })
  const times = clips.map(({ start_sec }) => expect.closeTo(start_sec + 0.1))
  expect(await clickTimes(output_path)).toEqual(times)
})

test('a sound plays on smoothly where it was split', async () => {
  await ffmpeg('-f', 'lavfi', '-i', 'sine=400:d=3', file('sine.mp3'))
  const output_path = file('split.wav')
  // Splits at a time that is no whole number of samples. The third and fourth clip meet at 4,
  // where both are played at half speed.
  const clips = [
    sound('sine.mp3', { duration_sec: 1.23457 }),
    sound('sine.mp3', { in_sec: 1.23457, start_sec: 1.23457 }),
    sound('sine.mp3', { start_sec: 3, speed: 0.5 }),
    sound('sine.mp3', { in_sec: 0.5, start_sec: 4, speed: 0.5 }),
  ]
  expect(await render({ clips, output_path, format: 'wav' })).toMatchObject({ error: null })
  const left = await leftOf(output_path)
  // Measured far from any join. A gap or a jump in phase at a join would make the tone weaker
  // there.
  const usual = loudness(left, 400, 0.5, 1)
  expect(loudness(left, 400, 1.2, 1.26)).toBeCloseTo(usual, 3)
  expect(loudness(left, 400, 4, 4.03)).toBeCloseTo(usual)
})

const backwards = () =>
  clip({ input_path: file('street.mp4'), duration_sec: 2.5, reverse: true, visual: visual() })

// There are 75 frames to reverse and 75 to encode, so the first 60 reversed make 60 / 150 = 40
// percent, and the whole clip 50.
test('an export moves on from the beginning, also while clips are reversed', async () => {
  const told: number[] = []
  const input = { clips: [backwards()], output_path: file('backwards.mp4') }
  const tell = ({ percent }: { percent: number }) => told.push(percent)
  const work = exportTimeline('task', input, tell, noPage)
  expect(await runtime.runPromise(work)).toMatchObject({ error: null })
  expect(told.slice(0, 3)).toEqual([0, 40, 50]) // 60 pictures are reversed at once
  expect(told.at(-1)).toBeGreaterThan(95)
  expect(told).toEqual(told.toSorted((one, other) => one - other))
})

// Reversing takes the first 50 percent here, as in the test before, so 51 is reached only when the
// encoding is under way.
test.each([
  ['while it prepares', 0],
  ['while it reverses a clip', 1],
  ['while it encodes', 51],
])('an export that is cancelled %s leaves all as it was', async (_, percent) => {
  const output_path = file('older.mp4')
  writeFileSync(output_path, 'older')
  // Brings scratch folders made in the system's temporary folder into `dir`, where the two
  // listings would show one that is left behind.
  vi.stubEnv('TMPDIR', dir)
  const before = readdirSync(dir)
  const input = { clips: [...timeline(30).slice(0, 3), backwards()], output_path }
  const cancel = TaskState.useSync((tasks) => tasks.cancelTask('task'))
  // Cancels from within the progress report, so the export is stopped at a known stage and not
  // after some time.
  const stopAt = (progress: EditorExportProgress) => {
    if (progress.percent >= percent) runtime.runSync(cancel)
  }
  const work = exportTimeline('task', input, stopAt, noPage)
  const result = await runtime.runPromise(work)
  expect(result).toMatchObject({ success: false, error: 'CancelledError' })
  // Neither scratch nor a half-written output may remain, and the older file has to keep its
  // content.
  expect(readdirSync(dir)).toEqual(before)
  expect(readFileSync(output_path, 'utf8')).toBe('older')
})
