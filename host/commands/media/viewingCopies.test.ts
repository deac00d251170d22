import { randomUUID } from 'node:crypto'
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer, ManagedRuntime } from 'effect'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { turnRight } from '../../../scripts/sampleClips.mjs'
import {
  click,
  clickTimes,
  ffmpeg,
  numberedPictures,
  PICTURES,
  pictureNumbers,
  watch,
  x264,
} from '../../../tests/support/clips'
import { COLOURS, makeUnshownPhotos } from '../../../tests/support/photos'
import { decodeHeic, type HeicJob } from '../../lib/media/decodeHeic'
import { standIn } from '../../lib/programs/standIn'
import { EncodedClips } from '../../services/EncodedClips'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { FfmpegSidecar } from '../../services/FfmpegSidecar'
import { HardwareAccel } from '../../services/HardwareAccel'
import { WorkerThread } from '../../services/WorkerThread'
import { viewingCopies } from './viewingCopies'

let dir: string
/**
 * Does nothing until `start` replaces it, so the cleanup also works for a test that fails earlier.
 */
let end = async () => {}
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'viewing-'))
})
afterEach(async () => {
  // The services end before their folder is removed, as they may still be writing to it.
  await end()
  rmSync(dir, { recursive: true, maxRetries: 10 })
})

const film = (name: string) => join(dir, name)

/** Never gets done with a film whose name says so, and notes all that it encodes. */
const program = () =>
  standIn(film('ffmpeg'), (args) => {
    // The function fetches its modules itself and uses nothing from the scope around it, so it can
    // run as a program of its own.
    const { appendFileSync } = process.getBuiltinModule('node:fs')
    const { spawnSync } = process.getBuiltinModule('node:child_process')
    const line = args.join(' ')
    // Leaves before the note is written, so trials of the hardware don't appear among the runs.
    if (line.includes('nullsrc')) process.exit(1) // there is no graphics card
    appendFileSync(`${__dirname}/runs`, `${line}\n`)
    // The timer keeps the process alive until it is killed.
    if (line.includes('endless')) setInterval(() => {}, 1e6)
    else process.exit(spawnSync('ffmpeg', args, { stdio: 'inherit' }).status ?? 1)
  })

/** Which films were encoded, in this order. */
const encoded = () =>
  existsSync(film('runs'))
    ? Array.from(
        readFileSync(film('runs'), 'utf8').matchAll(/(\w+)\.mp4 -map/g),
        ([, name]) => name,
      )
    : []

/**
 * Decodes in the test's own thread, whatever job is named.
 */
const thread = Layer.succeed(WorkerThread, {
  run: (_name, job) => Effect.promise(async () => (await decodeHeic(job as HeicJob)) as never),
})

/** Lends copies of films by their names; of all that are kept, `mostBytes` stay. */
function start(mostBytes?: number) {
  const ffmpeg = { ffmpegPath: program(), ffprobePath: 'ffprobe' }
  const services = Layer.mergeAll(FfmpegRunner.layer, HardwareAccel.layer, thread).pipe(
    Layer.provideMerge(EncodedClips.layer(dir, mostBytes)),
    Layer.provide(Layer.succeed(FfmpegSidecar, ffmpeg)),
  )
  const runtime = ManagedRuntime.make(services)
  end = () => runtime.dispose()
  const files = new Map<string, string>()
  // Messages without a file are passed over; only those that say where a copy is are remembered.
  const copies = viewingCopies(dir, ({ id, file }) => file && files.set(id, file))
  return (name: string) => {
    const id = randomUUID()
    // Not awaited here: the promise is handed out by `takeBack`, so that a test can wait for the
    // lending to end.
    const returned = runtime.runPromise(copies.lend(id, film(name)))
    return {
      /** Where the copy is, once it is there. */
      async file() {
        await expect.poll(() => files.get(id)).toBeDefined()
        return files.get(id) ?? ''
      },
      takeBack() {
        copies.takeBack(id)
        return returned
      },
    }
  }
}

const makeFilm = (name: string) => ffmpeg(...numberedPictures(0), ...x264, film(name))

test('a copy shows the same pictures at the same times, upright, and sounds the same', async () => {
  // Keeps the first nine pictures and then every third, so the gaps between them are uneven, and a
  // copy with a steady rate would be noticed.
  const irregular = [
    '-vf',
    "select='lt(n,9)+not(mod(n,3))',scale=64:32,setsar=1",
    '-fps_mode',
    'vfr',
  ]
  const phone = film('phone.mp4')
  await ffmpeg(...numberedPictures(0), ...click(0.9), ...irregular, ...x264, phone)
  turnRight(phone)
  const copy = start()('phone.mp4')
  const file = await copy.file()
  const [seen, original] = await Promise.all([watch(file), watch(phone)])
  // Pictures may be off by half a millisecond, clicks by five.
  expect(seen).toEqual({
    numbers: original.numbers,
    times: original.times.map((time) => expect.closeTo(time, 3)),
    clicks: original.clicks.map((time) => expect.closeTo(time, 2)),
  })
  // The film is stored as 64x32 with a mark for its turn; the copy must have the turn in its
  // pixels.
  const size = await ffmpeg('-i', file, '-frames:v', '1', '-f', 'framecrc', '-')
  expect(String(size)).toContain('#dimensions 0: 32x64')
  await copy.takeBack()
  expect(existsSync(file)).toBe(false)
})

test('a copy is as transparent as its film, and shows no picture later', async () => {
  const path = film('clear.mov')
  // Columns 0 to 7 become transparent, the others opaque.
  const rightHalf = "format=yuva444p,geq=lum='lum(X,Y)':cb=128:cr=128:a='255*gt(X,7)'"
  const codec = ['-c:v', 'prores_ks', '-profile:v', '4444', '-pix_fmt', 'yuva444p10le']
  await ffmpeg(
    ...numberedPictures(0, { fps: '60' }),
    ...click(0.4),
    '-vf',
    rightHalf,
    ...codec,
    path,
  )
  const copy = start()('clear.mov')
  const file = await copy.file()
  const [seen, original] = await Promise.all([watch(file), watch(path)])
  expect(seen.clicks).toEqual(original.clicks.map((time) => expect.closeTo(time, 2)))
  // The copy's times are whole milliseconds, rounded down: a picture at 16.67 ms is shown at 16.
  // So the difference may be up to a millisecond below zero, but not above it.
  const late = original.times.map((time, at) => (seen.times[at] ?? 1) - time)
  expect(Math.max(...late)).toBeLessThan(1e-6)
  expect(Math.min(...late)).toBeGreaterThan(-1.1e-3)
  const opacity = ['-vf', 'alphaextract,scale=2:1:flags=area', '-f', 'rawvideo', '-']
  // The decoder is named because FFmpeg's own one for VP9 drops the transparency. Each picture
  // shrinks to two bytes, the opacity of its left and right half.
  const halves = await ffmpeg('-c:v', 'libvpx-vp9', '-i', file, ...opacity)
  const isSeen = [...halves].map((half) => half > 127)
  expect(isSeen).toEqual(original.times.flatMap(() => [false, true]))
  await copy.takeBack()
})

test('a copy of a sound is heard at the same times', async () => {
  const path = film('song.wma')
  await ffmpeg(...click(0.4), path)
  const copy = start()('song.wma')
  const original = await clickTimes(path)
  // Without this, two empty lists would count as equal.
  expect(original).toHaveLength(1)
  expect(await clickTimes(await copy.file())).toEqual(original)
  await copy.takeBack()
})

test('one copy is made at a time, and given up when nobody needs it any more', async () => {
  await Promise.all(['endless.mp4', 'next.mp4'].map(makeFilm))
  const lend = start()
  const endless = lend('endless.mp4')
  // The second film is lent only once the first is being encoded, which settles their order.
  await expect.poll(encoded).toEqual(['endless'])
  const next = lend('next.mp4')
  // The first encoding never ends by itself, so the second copy can come only after this one is
  // given up.
  await endless.takeBack()
  await next.file()
  expect(encoded()).toEqual(['endless', 'next'])
  await next.takeBack()
})

test('a copy is there at once the next time', async () => {
  await makeFilm('film.mp4')
  const lend = start()
  // Both are lent before the first is awaited, so the second request meets a copy that is still
  // being made or already kept.
  for (const copy of [lend('film.mp4'), lend('film.mp4')]) {
    await copy.file()
    await copy.takeBack()
  }
  expect(encoded()).toEqual(['film'])
})

test('a copy stays while it is watched, also where there is no room to keep it', async () => {
  await makeFilm('film.mp4')
  const copy = start(0)('film.mp4')
  const file = await copy.file()
  // Waits until the store has dropped its copy; the lent file must still be readable after that.
  await expect.poll(() => readdirSync(film('clips'))).toEqual([])
  expect(await pictureNumbers(file)).toHaveLength(PICTURES)
  await copy.takeBack()
})

test('photos that browsers do not show are copied upright, with what their colours mean', async () => {
  await makeUnshownPhotos(dir)
  const lend = start()
  for (const [name, hasProfile] of [
    ['phone.heic', true],
    ['sent.jpg', true],
    ['scan.tif', false],
  ] as const) {
    const copy = lend(name)
    const file = await copy.file()
    // Leaves four pixels, one from each quarter, as twelve bytes in reading order.
    const corners = ['-vf', 'scale=2:2:flags=neighbor,format=rgb24', '-f', 'rawvideo', '-']
    const seen = [...(await ffmpeg('-i', file, ...corners))]
    // Splits each colour into its three bytes: 0xff8000 gives 255, 128 and 0.
    const expected = Object.values(COLOURS).flatMap((colour) => [
      colour >> 16,
      (colour >> 8) & 255,
      colour & 255,
    ])
    // Each value may be off by five, as a JPEG doesn't keep colours exactly.
    expect(seen, name).toEqual(expected.map((value) => expect.closeTo(value, -1)))
    expect(readFileSync(file).includes('ICC_PROFILE'), name).toBe(hasProfile)
    await copy.takeBack()
  }
})
