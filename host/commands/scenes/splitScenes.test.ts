/*
 * Splits short films with a real FFmpeg and reads the clips back, to check their pictures, sound,
 * size, colours and the state of their folder. The films are made once, in a shared folder that
 * goes at the end; their pictures carry numbers and their sound has clicks at known times, so that
 * a clip tells by itself which part of the source it shows. The helper `split` runs a split into a
 * new folder and lists what is there afterwards. Expected times follow from 30 pictures a second,
 * unless a test makes a film of its own.
 */
import {
  copyFileSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { Layer, ManagedRuntime } from 'effect'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { SceneSplitInput, SplitEdits } from '../../../common/scenes'
import { cropForPreset, outputSize } from '../../../common/scenes/crop'
import { turnRight } from '../../../scripts/sampleClips.mjs'
import {
  clickTimes,
  ffmpeg,
  numberedPictures,
  OLD_FILM,
  pictureNumbers,
  RECORDED_FILM,
  x264,
} from '../../../tests/support/clips'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { readTracks } from '../../lib/media/tracks'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { TaskState } from '../../services/TaskState'
import { UNCHANGED } from './segments'
import { extractSourceFrame } from './sourceFrame'
import { splitScenes } from './splitScenes'

/**
 * One runtime for the whole file, so that `cancelTask` in a later test reaches the same
 * `TaskState` in which the split is running.
 */
const runtime = ManagedRuntime.make(
  Layer.merge(FfmpegRunner.layer, TaskState.layer).pipe(Layer.provide(installedFfmpeg)),
)

/**
 * Set in `beforeAll`, so `file` may only be called from there on, not while the tests are being
 * collected.
 */
let dir: string
const file = (name: string) => join(dir, name)

/**
 * Deletes at once, so that a trashed clip simply misses from the listing of the folder.
 */
const trash = async (path: string) => rmSync(path)

const pictures = numberedPictures(0, { pictures: 45 })
/**
 * A tone of 20 ms that begins 0.1 s into each half second: clicks at 0.1, 0.6 and 1.1 s of the 1.5
 * s that the 45 pictures last.
 */
const tone = "aevalsrc='0.8*sin(2*PI*1000*t)*between(mod(t,0.5),0.1,0.12)':s=48000:d=1.5"
const clicks = ['-f', 'lavfi', '-i', tone]
const source = [...pictures, ...clicks]
/** Most pictures are stored out of order, and told by those around them. */
const outOfOrder = [...x264, '-preset', 'veryfast', '-x264-params', 'b-adapt=0:keyint=20']

beforeAll(async () => {
  // Quote, percent sign, comma and spaces have a meaning in filters, name patterns or lists of
  // arguments, so a path that isn't escaped fails in these tests.
  dir = mkdtempSync(join(tmpdir(), "split '100%', "))
  // Keeps pictures 0 to 14 and then every third one up to 42. With `vfr` the gaps stay, instead of
  // being filled with copies.
  const slower = ['-vf', "select='lt(n,15)+not(mod(n,3))'", '-fps_mode', 'vfr']
  // Picture 4 stays until picture 40 comes, 1.2 s later.
  const still = ['-vf', "select='lt(n,5)+gte(n,40)'", '-fps_mode', 'vfr']
  // Both sides are odd, which yuv420p can't hold, so a clip of this film needs another size than
  // its source.
  const odd = ['-vf', 'scale=19:17', '-pix_fmt', 'yuv444p']
  // White fills the lower left quarter. Once `turnRight` has turned the film, it is seen as 60x120
  // with white at the upper left.
  const corner = 'color=s=120x60,drawbox=w=60:h=30:y=30:c=white:t=fill,trim=end_frame=3'
  await Promise.all([
    ffmpeg(
      ...source,
      ...[...outOfOrder, file('clip.mp4')],
      ...[...outOfOrder, ...slower, file('slower.mp4')],
      ...[...outOfOrder, ...still, file('still.mp4')],
      ...['-an', ...x264, ...odd, file('odd and silent.mkv')],
    ),
    ffmpeg('-f', 'lavfi', '-i', corner, ...x264, '-pix_fmt', 'yuv444p', file('turned.mp4')),
    ffmpeg('-itsoffset', '0.1', ...source, ...x264, file('late picture.mp4')),
    ffmpeg(...source, ...outOfOrder, '-output_ts_offset', '5', file('late clock.mkv')),
    ffmpeg(...source, '-c:v', 'libvpx', '-c:a', 'libopus', file('recorded in a browser.webm')),
    ffmpeg(...pictures, '-itsoffset', '0.15', ...clicks, ...x264, file('late sound.mp4')),
  ])
  // Has to wait for `clip.mp4`. A copy can only begin at a key picture, and these lie up to 20
  // pictures apart, so the file may store more than pictures 15 to 44, which are the ones to be
  // shown.
  await ffmpeg('-ss', '0.5', '-i', file('clip.mp4'), '-c', 'copy', file('trimmed.mp4'))
  // With 30 ticks a second, a time in the video track can't be finer than one picture, while the
  // sound still begins at 0.15 s.
  const tickPerPicture = ['-c', 'copy', '-video_track_timescale', '30', file('coarse clock.mp4')]
  await ffmpeg('-i', file('late sound.mp4'), ...tickPerPicture)
  turnRight(file('turned.mp4'))
  copyFileSync(OLD_FILM, file('old encoder.mp4'))
})
// The runtime lets go of what its layers hold before the folder is removed.
afterAll(async () => {
  await runtime.dispose()
  rmSync(dir, { recursive: true })
})

/** What was in the folder of the clips before; the texts tell whether it still is. */
type Earlier = Record<string, string>

/** The clips, and what is in their folder then. */
async function split(
  name: string,
  cuts: number[],
  edits: Partial<SplitEdits> = {},
  { mode = 'reencode' as SceneSplitInput['mode'], earlier = {} as Earlier, keep = [''] } = {},
) {
  // A new folder for each call, so that clips of other calls neither count nor get replaced.
  const output_dir = mkdtempSync(file('clips'))
  for (const [clip, text] of Object.entries(earlier)) writeFileSync(join(output_dir, clip), text)
  const request: SceneSplitInput = {
    input_path: file(name),
    output_dir,
    mode,
    cuts: cuts.map((pts_time) => ({ frame: 0, pts_time, score: 1 })),
    edits: { ...UNCHANGED, ...edits },
    keep: keep.map((clip) => join(output_dir, clip)),
  }
  // Collected in the order in which they are told, which the test of the progress relies on.
  const percents: number[] = []
  const { clips } = await runtime.runPromise(
    splitScenes('task', request, trash, ({ percent }) => percents.push(percent)),
  )
  // Sorted, since the order in which a folder is read isn't fixed.
  const files = readdirSync(output_dir).sort()
  // A file counts as kept only if its text is the earlier one. For a name that wasn't there
  // before, `earlier[clip]` is undefined and equals no text.
  const kept = files.filter(
    (clip) => String(readFileSync(join(output_dir, clip))) === earlier[clip],
  )
  return { clips, files, kept, percents }
}

/**
 * With a step, each number is repeated as long as its picture stays: `range(15, 43, 3)` gives 15,
 * 15, 15, 18 and so on, up to a single 42.
 */
const range = (from: number, to: number, step = 1) =>
  Array.from({ length: to - from }, (_, index) => from + Math.floor(index / step) * step)
/** Within a hundredth of a second. */
const near = (secs: number) => expect.closeTo(secs, 1.7)

// The name, the picture seen at each thirtieth of a second, and the time of the first click, or
// null where the sound isn't compared. In "late picture" the first picture also fills the 0.1 s
// before it, hence three zeros; in "late sound" the click moves from 0.1 to 0.25 s.
test.each([
  ['clip.mp4', range(0, 45), 0.1],
  ['trimmed.mp4', range(15, 45), 0.1],
  ['slower.mp4', [...range(0, 15), ...range(15, 43, 3)], 0.1],
  ['still.mp4', [...range(0, 4), ...range(4, 40, 36), ...range(40, 45)], 0.1],
  ['late sound.mp4', range(0, 45), 0.25],
  ['late picture.mp4', [0, 0, 0, ...range(0, 45)], 0.1],
  ['coarse clock.mp4', range(0, 45), 0.25],
  ['late clock.mkv', range(0, 45), 0.1],
  ['recorded in a browser.webm', range(0, 45), null],
  ['odd and silent.mkv', range(0, 45), null],
  ['old encoder.mp4', range(0, 45), null],
])(
  'each picture of %s is in one clip, and the sound in step',
  async (name, numbers, firstClick) => {
    // Given out of order on purpose. 0.343 lies in picture 10, which begins at 0.333, and 0.82 in
    // picture 24, which begins at 0.8. The picture under a cut opens the later clip, so the parts
    // begin at 10 and 24.
    const { clips } = await split(name, [0.82, 0.343]) // late in a picture, and early
    const shown = await Promise.all(clips.map(({ path }) => pictureNumbers(path)))
    expect(shown).toEqual([numbers.slice(0, 10), numbers.slice(10, 24), numbers.slice(24)])
    if (firstClick === null) return
    const heard = await Promise.all(clips.slice(0, 2).map(({ path }) => clickTimes(path)))
    // The second clip begins at about 0.334 s, so the second click, half a second after the first,
    // is heard that much earlier: 0.6 becomes 0.266.
    expect(heard).toEqual([[near(firstClick)], [near(firstClick + 0.5 - 0.334)]])
  },
)

test('a recording of a browser can be cut anywhere, also where its last picture stays', async () => {
  copyFileSync(RECORDED_FILM, file('recorded.webm'))
  const { clips } = await split('recorded.webm', [0.65, 1.51])
  const shown = await Promise.all(clips.map(({ path }) => pictureNumbers(path)))
  // Repeats are taken out, as a picture may stay for several thirtieths. Picture 17 still stands
  // at the cut at 0.65 s and so is in two clips; the last clip has nothing but picture 27.
  expect(shown.map((numbers) => [...new Set(numbers)])).toEqual([
    [0, 3, 6, 10, 14, 17],
    [17, 20, 24, 27],
    [27],
  ])
  const heard = await Promise.all(clips.map(({ path }) => clickTimes(path)))
  expect(heard).toEqual([[near(0.45)], [], [near(0.45)]])
})

test('tells how much of all clips is written', async () => {
  // With `loop` a part takes two steps, encoding and repeating, and the cuts make three parts that
  // run side by side.
  const { percents } = await split('clip.mp4', [0.8, 0.334], { loop: 2 })
  // `toSorted` gives a copy, so the two are equal only if the percentage never falls.
  expect(percents).toEqual(percents.toSorted((one, other) => one - other))
  // Within 5 of 100.
  expect(percents.at(-1)).toBeCloseTo(100, -1)
})

// The corners are upper left, upper right, lower left and lower right, with X for white. The film
// is seen as 60x120 with white in the left 30 columns of the upper 60 lines. A crop to columns 20
// to 40 is thus half white: "X.X.". A height of 65 becomes an even 66, and the width follows the
// shape: 132.
test.each<[Partial<SplitEdits>, corners: string, size: string]>([
  [{ crop: { x: 1 / 3, y: 0, width: 1 / 3, height: 0.5 } }, 'X.X.', '20x60'],
  [{ rotate: 90, height: 65 }, '.X..', '132x66'],
  [{ rotate: 180 }, '...X', '60x120'],
  [{ rotate: 270 }, '..X.', '120x60'],
  [{ flip_h: true }, '.X..', '60x120'],
  [{ flip_v: true }, '..X.', '60x120'],
])('a clip is edited as the user sees the video: %o', async (edits, corners, size) => {
  const { clips } = await split('turned.mp4', [], edits)
  const path = clips[0]?.path ?? ''
  // Averages the first picture down to 2x2 grey values, one byte for each corner.
  const greys = ['-vf', 'scale=2:2:flags=area', '-frames:v', '1', '-pix_fmt', 'gray']
  const shown = await ffmpeg('-i', path, ...greys, '-f', 'rawvideo', '-')
  expect([...shown].map((grey) => (grey > 128 ? 'X' : '.')).join('')).toBe(corners)
  const probe = FfmpegRunner.use((runner) => runner.probe(path))
  const { width, height, pixel_format } = await runtime.runPromise(probe)
  expect(`${width}x${height} ${pixel_format}`).toBe(`${size} yuv420p`)
})

test('a clip has the size that the page told before', async () => {
  const path = file('wide pixels, turned.mp4')
  // Pixels half as wide again as high: 101 of them look like 151.5, which the probe tells as 152.
  const wide = 'testsrc=s=101x180:r=30:d=2.4,setsar=3/2'
  await ffmpeg('-f', 'lavfi', '-i', wide, ...x264, '-pix_fmt', 'yuv444p', path)
  turnRight(path)
  const probe = (of: string) => runtime.runPromise(FfmpegRunner.use((runner) => runner.probe(of)))
  const { width, height } = await probe(path)
  // The probe tells the size before the turn, so the page's functions below get 180 and 152 the
  // other way round.
  expect([width, height]).toEqual([152, 180]) // which players turn

  // Four crops, two turns and three heights make 24 looks, one for each tenth of the 2.4 s.
  const looks = (['original', '1:1', '9:16', '4:3'] as const).flatMap((cropPreset) =>
    ([0, 90] as const).flatMap((rotate) =>
      [null, 50, 135].map((newHeight) => {
        const crop = cropForPreset(cropPreset, 180, 152, rotate)
        return { crop, rotate, height: newHeight }
      }),
    ),
  )
  // Each mark lies in the middle of its part, so that exactly one part takes these edits over.
  const overrides = looks.map((look, index) => ({ mark: index / 10 + 0.05, ...look }))
  // The first part begins at 0 without a cut, so 23 cuts give 24 parts.
  const cuts = looks.map((_, index) => index / 10).slice(1)
  const { clips } = await split('wide pixels, turned.mp4', cuts, { overrides })
  const made = await Promise.all(clips.map((clip) => probe(clip.path)))
  expect(made.map((clip) => ({ width: clip.width, height: clip.height }))).toEqual(
    looks.map((look) => outputSize(look, 180, 152)),
  )
})

// Without a mark, players go by the number of lines. The turn leaves the clip with only 16, from
// which they would guess anew, so the clip must name the colours that were assumed for the source.
test.each([
  [720, 'bt709'],
  [480, 'smpte170m'],
])('colours stay as players took them in a video of %d lines', async (height, colours) => {
  const source = `testsrc=s=16x${height}:r=30:d=0.1`
  await ffmpeg('-f', 'lavfi', '-i', source, ...x264, file('no mark.mp4'))
  const { clips } = await split('no mark.mp4', [], { rotate: 90 })
  const inspect = FfmpegRunner.use((runner) => runner.inspect(clips[0]?.path ?? ''))
  const { streams } = await runtime.runPromise(inspect)
  expect(streams).toMatchObject([{ width: height, height: 16, color_space: colours }])
})

test('HDR becomes what usual screens show', async () => {
  // These marks say HLG with the BT.2020 colours.
  const marks = '-color_trc arib-std-b67 -color_primaries bt2020 -colorspace bt2020nc'.split(' ')
  // 0xbf is 191 of 255, about three quarters of the signal. After the mapping it has to come out
  // near 214, within 5; unmapped it would stay close to 191.
  const grey = 'color=0xbfbfbf:s=64x64,trim=end_frame=3'
  await ffmpeg('-f', 'lavfi', '-i', grey, ...x264, ...marks, file('hdr.mp4'))
  const { clips } = await split('hdr.mp4', [])
  const rgb = ['-frames:v', '1', '-pix_fmt', 'rgb24', '-f', 'rawvideo', '-']
  const [shown] = await ffmpeg('-i', clips[0]?.path ?? '', ...rgb)
  expect(shown).toEqual(expect.closeTo(214, -1))
})

test('a clip that plays several times does so without a gap', async () => {
  // The cut at 0.7 s leaves 21 pictures, and the second part is dropped. Clicks at 0.1 and 0.6 s
  // therefore return 0.7 and 1.4 s later. That just one file is listed shows that the single play
  // made on the way is gone.
  const { clips, files } = await split('clip.mp4', [0.7], { loop: 3, dropped: [1] })
  const path = clips[0]?.path ?? ''
  const once = range(0, 21)
  expect(await pictureNumbers(path)).toEqual([...once, ...once, ...once])
  expect(await clickTimes(path)).toEqual([0.1, 0.6, 0.8, 1.3, 1.5, 2].map(near))
  expect(files).toEqual(['clip-scene-001.mp4'])
})

// The clicks of the source are at 0.25, 0.75 and 1.25 s. At half speed with the trim, the 20
// pictures from 0.3 s on last 4/3 s, and only the click at 0.75 s is left, near 0.88 s. At a
// volume of 0.1 the clicks are too quiet to be found, and a `loop` below 1 plays once.
test.each([
  [{ speed: 1.5 }, 1, [0.17, 0.5, 0.83]],
  [{ speed: 0.5, volume: 0.5 }, 3, [0.5, 1.5, 2.5]],
  [{ speed: 0.5, trim_start: 0.31, trim_end: 0.97 }, 4 / 3, [0.88]],
  [{ volume: 0.1 }, 1.5, []],
  [{ loop: -1 }, 1.5, [0.25, 0.75, 1.25]],
])('%o is heard', async (edits, secs, heard) => {
  const { clips } = await split('late sound.mp4', [], edits)
  const path = clips[0]?.path ?? ''
  // Lengths have to fit within a hundredth of a second, the clicks below within a twentieth.
  expect(await readTracks(path)).toEqual({ pictureSecs: near(secs), soundSecs: near(secs) })
  expect(await clickTimes(path)).toEqual(heard.map((time) => expect.closeTo(time, 1)))
})

test('clips of a video with the longest name keep as much of it as fits', async () => {
  const accented = 'e\u0302\u0301' // 5 bytes
  // 254 bytes with the extension, just under the 255 that common disks allow.
  copyFileSync(file('clip.mp4'), file(`${accented.repeat(50)}.mp4`))
  const { clips, files } = await split(`${accented.repeat(50)}.mp4`, [])
  expect(clips).toMatchObject([{ error: null }])
  // 46 letters and the ending make 244 bytes. The name is cut between whole letters, so no accent
  // is parted from its e.
  expect(files).toEqual([`${accented.repeat(46)}-scene-001.mp4`])
})

test('a part from late in a film without an index begins with its first picture', async () => {
  const slow = numberedPictures(0, { fps: '1', pictures: 45 })
  // A key picture comes every 15 s, so neither 28 nor 41 is one: the pictures before have to be
  // decoded and left out.
  await ffmpeg(...slow, ...x264, '-g', '15', file('camera.mts'))
  const { clips } = await split('camera.mts', [28, 41])
  const shown = await Promise.all(clips.map(({ path }) => pictureNumbers(path)))
  expect(shown).toEqual([range(0, 28), range(28, 41), range(41, 45)])
})

test('a part before the sound begins can be copied', async () => {
  // The first part ends at 0.1 s and the sound begins at 0.15 s. A copy without sound must not
  // count as failed.
  const { clips } = await split('late sound.mp4', [0.1], {}, { mode: 'copy' })
  expect(clips.map(({ error }) => error)).toEqual([null, null])
})

/**
 * Name and text of each file. Only the first three are clips of `clip.mp4`, one of them written in
 * other case; the rest resemble clips, but none may be taken for one.
 */
const EARLIER: Earlier = {
  'clip-scene-001.mp4': 'replaced',
  'clip-scene-002.mp4': 'replaced',
  'CLIP-Scene-003.MOV': 'stale',
  'clip-scene-003.srt': 'subtitles',
  'clip-scene-final.mp4': "the user's own",
  'clip 2-scene-003.mp4': "another video's",
}

test('clips of an earlier split are replaced, and those that are left go to the trash', async () => {
  const { clips, files, kept } = await split('clip.mp4', [0.5], {}, { earlier: EARLIER })
  expect(clips.map(({ path }) => basename(path))).toEqual([
    'clip-scene-001.mp4',
    'clip-scene-002.mp4',
  ])
  // Two parts replace clips 1 and 2, so the third is the only one left over.
  const { 'CLIP-Scene-003.MOV': _, ...left } = EARLIER
  expect(files).toEqual(Object.keys(left).sort())
  expect(kept).toEqual(['clip 2-scene-003.mp4', 'clip-scene-003.srt', 'clip-scene-final.mp4'])
})

test.runIf(process.platform === 'win32')(
  'clips of a long name have paths that other programs open, and replace those that had not',
  async () => {
    const stem = 'Ao dai '.repeat(30).trim()
    copyFileSync(file('clip.mp4'), file(`${stem}.mp4`))
    // An earlier clip under the full name, while the new ones get a shorter stem. It goes only
    // because the removal looks for both stems.
    const earlier = { [`${stem}-scene-009.mp4`]: '' }
    const { clips, files } = await split(`${stem}.mp4`, [0.5], {}, { earlier })
    expect(clips.filter(({ path }) => path.length < 260)).toHaveLength(2)
    expect(files).toEqual(clips.map(({ path }) => basename(path)))
  },
)

test('a clip that is still needed stays where no new one takes its place', async () => {
  // `keep` holds back the trash, not a new clip: the first one is overwritten all the same.
  const keep = ['clip-scene-001.mp4', 'CLIP-Scene-003.MOV']
  const { files, kept } = await split('clip.mp4', [0.5], {}, { earlier: EARLIER, keep })
  expect(files).toEqual(Object.keys(EARLIER).sort())
  expect(kept).toContain('CLIP-Scene-003.MOV')
  expect(kept).not.toContain('clip-scene-001.mp4')
})

test('where a clip fails, or none is made, the earlier ones stay', async () => {
  // The second part fails, so its earlier clip and the stale third one stay. Only the first, which
  // was made, is replaced.
  const overrides = [{ mark: 0.6, speed: 0 }]
  const failed = await split('clip.mp4', [0.5], { overrides }, { earlier: EARLIER })
  const { 'clip-scene-001.mp4': _, ...left } = EARLIER
  expect(failed.kept).toEqual(Object.keys(left).sort())
  // With the sole part dropped there are no clips at all, which must not pass for a complete
  // split.
  const none = await split('clip.mp4', [], { dropped: [0] }, { earlier: EARLIER })
  expect(none.kept).toEqual(Object.keys(EARLIER).sort())
})

test('a new clip is no stale one where the disk writes its accents in another way', async () => {
  copyFileSync(file('clip.mp4'), file('\u00c1o.mp4'))
  // The same name as that of the new clip, with the accent as a character of its own. It must not
  // be taken for a leftover.
  const listed = 'A\u0301o-scene-001.mp4'
  const { files } = await split('\u00c1o.mp4', [], {}, { earlier: { [listed]: '' } })
  expect(files).toContain(listed)
})

test('a split that is cancelled leaves no half clip', async () => {
  const output_dir = mkdtempSync(file('clips'))
  const input = { input_path: file('clip.mp4'), output_dir, mode: 'reencode' as const, cuts: [] }
  // Ten million plays take long enough for the split to be still at work when it is cancelled.
  const edits = { ...UNCHANGED, loop: 1e7 }
  const splitting = runtime.runPromise(splitScenes('endless', { ...input, edits }, trash))
  // Attached before the cancelling, so that the rejection never goes unhandled.
  const cancelled = expect(splitting).rejects.toMatchObject({ _tag: 'CancelledError' })
  // Waits for the first file in the folder; a cancel before that would prove nothing about half
  // clips.
  await expect.poll(() => readdirSync(output_dir)).not.toEqual([])
  await runtime.runPromise(TaskState.useSync((tasks) => tasks.cancelTask('endless')))
  await cancelled
  expect(readdirSync(output_dir)).toEqual([])
})

test('a clip that fails leaves nothing behind, and the others are made', async () => {
  // One part is refused before encoding, the other has a crop without width and fails on the way
  // to being repeated. The third keeps its number 003 although it is the only clip.
  const overrides = [
    { mark: 0.1, speed: 0 },
    { mark: 0.6, loop: 2, crop: { x: 0, y: 0, width: 0, height: 1 } },
  ]
  const { clips, files } = await split('clip.mp4', [0.5, 1], { overrides })
  expect(clips).toMatchObject([
    { success: false, path: '', error: "A clip can't play 0 times as fast." },
    { success: false, start_secs: 0.5, end_secs: 1 },
    { success: true, error: null },
  ])
  expect(files).toEqual(['clip-scene-003.mp4'])
})

test('the first picture of a video fills an upright frame; without one there is none', async () => {
  const extract = (name: string) => runtime.runPromise(extractSourceFrame(file(name)))
  // The address has a single comma, between its head and the Base64 text.
  const [start, picture = ''] = (await extract('clip.mp4')).split(',')
  expect(start).toBe('data:image/jpeg;base64')
  writeFileSync(file('frame.jpg'), Buffer.from(picture, 'base64'))
  const frame = runtime.runPromise(FfmpegRunner.use((runner) => runner.probe(file('frame.jpg'))))
  expect(await frame).toMatchObject({ video_codec: 'mjpeg', width: 540, height: 960 })
  // A file that can't be read ends in the fallback, not in an error.
  expect(await extract('gone.mp4')).toBe('')
})

test('the first picture looks as players show the video: with wide pixels, and in HDR', async () => {
  // 90x320 with pixels twice as wide as high looks like 180x320, the shape of the frame. The white
  // band takes 40 of 320 lines, so 120 of 960.
  const picture = 'color=0xa8482f:s=90x320:d=0.1,drawbox=h=40:c=white:t=fill,format=gbrp'
  const stored = 'scale=out_color_matrix=bt2020:out_range=tv,setsar=2'
  const marks = '-color_trc arib-std-b67 -color_primaries bt2020 -colorspace bt2020nc'.split(' ')
  await ffmpeg('-f', 'lavfi', '-i', picture, '-vf', stored, ...x264, ...marks, file('phone.mov'))
  const [, jpeg = ''] = (await runtime.runPromise(extractSourceFrame(file('phone.mov')))).split(',')
  writeFileSync(file('phone.jpg'), Buffer.from(jpeg, 'base64'))
  // The upper 240 lines become two pixels, one for the white band and one for the red below it,
  // three bytes each.
  const halves = 'crop=540:240:0:0,scale=1:2:flags=area,format=rgb24'
  // Takes the green of the white pixel, skips its blue and leaves the three parts of the red one.
  const [, white, , ...red] = await ffmpeg(
    ...['-i', file('phone.jpg'), '-vf', halves, '-f', 'rawvideo', '-'],
  )
  expect(white).toBeGreaterThan(200)
  // Within about 16, as the mapping and the JPEG shift the values a little.
  expect(red).toEqual([210, 0, 20].map((part) => expect.closeTo(part, -1.5)))
})
