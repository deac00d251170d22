/*
 * Feeds the app clips that differ in size, frame rate, colour depth, rotation and length of sound,
 * along with files it can't use, and checks what its normalizing gives back. The app is started
 * once, so both tests share its project and the folder that app.source points into. The first test
 * goes from the results and the progress to the encoded files themselves; the second reads from
 * the skipped count whether a clip was encoded again.
 */
import { readFile, writeFile } from 'node:fs/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { NormalizeResult } from '../common/videos'
import { readTracks } from '../host/lib/media/tracks'
import { turnRight } from '../scripts/sampleClips.mjs'
import { click, ffmpeg, x264 } from './support/clips'
import { startWithProject } from './support/project'

let app: Awaited<ReturnType<typeof startWithProject>>
beforeAll(async () => {
  app = await startWithProject()
})
afterAll(() => app.stop())

const blue = (size: string, fps: number, secs: number) =>
  `-f lavfi -i color=blue:s=${size}:r=${fps}:d=${secs}`.split(' ')

test('odd footage comes out in one format, and what is unusable is named', async () => {
  const write = (name: string, ...args: string[]) => ffmpeg(...args, app.source(name))
  // Keeps the first nine frames and then each third one: of the 24 frames in 0.4 s at 60 fps that
  // leaves 0 to 8, 9, 12, 15, 18 and 21. With vfr the gaps stay in the file, where a constant rate
  // would fill them with copies.
  const irregular = ['-vf', "select='lt(n,9)+not(mod(n,3))'", '-fps_mode', 'vfr']
  const tenBit = ['-c:v', 'libx264', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p10le']
  const leftIsWhite = ['-vf', 'drawbox=w=iw/2:c=white:t=fill', ...x264]
  const moving = ['-f', 'lavfi', '-i', 'testsrc=s=180x320:r=30:d=1.2']
  await Promise.all([
    write('landscape.mkv', ...blue('320x180', 25, 0.4), ...click(0.4), ...x264),
    write('as wanted.mp4', ...blue('1080x1920', 29.97, 0.4), ...click(0.2), ...x264),
    write('long sound.flv', ...blue('180x320', 30, 0.4), ...click(0.7), ...x264, '-ar', '44100'),
    // FFmpeg can't map colours that are marked like this, and notices when it has begun its file.
    write('bright.mp4', ...blue('180x320', 30, 0.4), ...x264, '-color_trc', 'arib-std-b67'),
    write('phone.mov', ...blue('180x320', 60, 0.4), ...click(0.6), ...irregular, ...tenBit),
    write('turned still.mp4', ...blue('160x90', 2, 0.5), ...leftIsWhite),
    write('whole.mp4', ...moving, ...x264, '-g', '1', '-movflags', '+faststart'),
    writeFile(app.source('notes.mp4'), 'Ring the tailor'),
    write('song.mp4', ...click(1)),
    write('photo.mp4', ...blue('180x320', 1, 1), '-c:v', 'mjpeg', '-f', 'image2', '-update', '1'),
  ])
  turnRight(app.source('turned still.mp4'))
  // With faststart the index is at the front, so the first half can still be opened. As each frame
  // is a key frame, half of the bytes hold about half of the 1.2 s.
  const whole = await readFile(app.source('whole.mp4'))
  await writeFile(app.source('cut off.mp4'), whole.subarray(0, whole.length / 2))

  const progress = app.collect('ffmpeg:normalize-batch-progress')
  const unusable = ['cut off.mp4', 'notes.mp4', 'gone.mp4', 'song.mp4', 'photo.mp4']
  const usable = [
    ...['landscape.mkv', 'as wanted.mp4', 'long sound.flv'],
    ...['bright.mp4', 'phone.mov', 'turned still.mp4'],
  ]
  // The results come in the order of the names, so the errors below line up with the unusable
  // files. Nothing has written gone.mp4.
  const results = await app.normalize([...unusable, ...usable])
  expect(results.map(({ error }) => error)).toEqual([
    'FfmpegError: The file ends after 0.6 s instead of 1.2 s; it is damaged or incomplete',
    'FfmpegError: Invalid data found when processing input',
    'FfmpegError: No such file or directory',
    'FfmpegError: The file has no picture',
    'FfmpegError: The file is a photo, not a video',
    ...usable.map(() => null),
  ])
  expect(progress.map(({ completed }) => completed)).toEqual(results.map((_, index) => index + 1))
  expect(progress.at(-1)).toMatchObject({ total: results.length, skipped: 0 })

  const checkFormat = async ({ output_path, duration_secs }: NormalizeResult) => {
    expect(await app.invoke('probe_media', { filePath: output_path })).toMatchObject({
      video_codec: 'h264',
      pixel_format: 'yuv420p',
      width: 1080,
      height: 1920,
      fps: expect.closeTo(30, 1),
      audio_codec: 'aac',
      sample_rate: 48_000,
      channels: 2,
    })
    const secs = expect.closeTo(duration_secs ?? 0, 2)
    // Picture and sound must be equally long, even where 0.7 s of sound came with 0.4 s of
    // picture.
    expect(await readTracks(output_path)).toEqual({ pictureSecs: secs, soundSecs: secs })
  }
  await Promise.all(results.slice(unusable.length).map(checkFormat))

  // Shrinks the first frame to one grey byte for the upper half and one for the lower. White was
  // drawn on the left, so after a turn to the right it has to be on top.
  const halves = ['-vf', 'scale=1:2:flags=area', '-frames:v', '1', '-pix_fmt', 'gray']
  const turned = ['-i', app.normalized('turned still.mp4')]
  const [top, bottom] = await ffmpeg(...turned, ...halves, '-f', 'rawvideo', '-')
  expect(top).toBeGreaterThan(200)
  expect(bottom).toBeLessThan(100)
})

test('a clip is encoded once, until it changes', async () => {
  const write = (secs: number) => ffmpeg(...blue('180x320', 30, secs), ...x264, app.source('a.mp4'))
  const encode = async () => {
    const progress = app.collect('ffmpeg:normalize-batch-progress')
    const [result] = await app.normalize(['a.mp4'])
    return [progress[0]?.skipped, result?.duration_secs]
  }
  await write(0.4)
  expect(await encode()).toEqual([0, 0.4])
  // The cleanup has to spare the encoded file of a clip that hasn't changed, or the next call
  // would count 0 skipped.
  await app.invoke('cleanup_normalized_files', { projectDir: app.projectDir })
  expect(await encode()).toEqual([1, 0.4])
  await write(0.8)
  expect(await encode()).toEqual([0, 0.8])
})
