/*
 * Runs the real FFmpeg on short films and sounds with awkward clocks, lengths or endings, and
 * checks that the commands lose nothing, or refuse the file and leave no output. The sources are
 * made once, in a temporary folder that the tests share and also write to. Small helpers turn file
 * names into a command that still waits for its output path, so that tables can list them. The
 * last tests compare decibels before and after normalisation.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { copyFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Effect, Layer, ManagedRuntime } from 'effect'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { TaskResult } from '../../../common/media'
import { clickTimes, ffmpeg, RECORDED_FILM, x264 } from '../../../tests/support/clips'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { EncodedClips } from '../../services/EncodedClips'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { HardwareAccel } from '../../services/HardwareAccel'
import { TaskState } from '../../services/TaskState'
import { trimAudio } from '../media/ffmpeg'
import { concatSegments, muxAudioVideo } from './joinFiles'
import { normalizeAudio, normalizeVideo } from './normalize'

/**
 * The layer of EncodedClips is suspended because `dir` is set only in beforeAll. The runtime
 * builds its layers at the first run, which comes later.
 */
const runtime = ManagedRuntime.make(
  Layer.mergeAll(
    ...([FfmpegRunner.layer, HardwareAccel.layer, TaskState.layer] as const),
    Layer.suspend(() => EncodedClips.layer(dir)),
  ).pipe(Layer.provide(installedFfmpeg)),
)
type Services = FfmpegRunner | HardwareAccel | TaskState | EncodedClips

let dir: string
const file = (name: string) => join(dir, name)
const pictures = (secs: number) => `-f lavfi -i testsrc2=s=64x64:r=30:d=${secs}`.split(' ')
const tone = (secs: number) => `-f lavfi -i sine=d=${secs}:r=48000`.split(' ')
const mp3 = ['-c:a', 'libmp3lame', '-ar', '44100']

beforeAll(async () => {
  dir = mkdtempSync(join(tmpdir(), 'odd-footage-'))
  const both = [...pictures(2), ...tone(2)]
  // Packets after number 40 move by 48,000 ticks, one second at this rate. The clock then runs to
  // about 3 s although the file holds 2 s of sound, and 2 is what the table expects. The escaped
  // comma keeps FFmpeg from seeing two bitstream filters.
  const pause = ['-bsf:a', 'setts=ts=TS+gt(N\\,40)*48000']
  // Without a header, FFmpeg takes the length from the size of the first, quiet part.
  const quietFirst = ['-f', 'lavfi', '-i', "aevalsrc='gt(t,2)*random(0)':d=4", '-write_xing', '0']
  const all = ['-map', '0', '-map', '1', '-map', '2']
  await Promise.all([
    ffmpeg(
      ...both,
      ...[...x264, '-movflags', '+faststart', file('clip.mp4')],
      ...[...x264, file('clip.mkv')],
      ...[...x264, file('clip.ts')],
      ...['-c:v', 'mpeg4', ...mp3, file('clip.avi')],
      ...['-c:v', 'mpeg4', file('other codec.mp4')],
      ...['-vn', ...pause, file('pause.m4a')],
      ...['-vn', '-live', '1', file('no length.webm')],
      ...['-c:v', 'libvpx', '-output_ts_offset', '5', file('late clock.webm')],
      ...['-vn', ...mp3, file('voice.mp3')],
    ),
    ffmpeg(...pictures(2), '-itsoffset', '0.7', ...tone(2), ...x264, file('late sound.mp4')),
    ffmpeg(...pictures(1), ...tone(2), ...x264, file('long sound.mp4')),
    ffmpeg(...pictures(1.5), ...tone(1.8), ...x264, ...mp3, file('long sound.flv')),
    ffmpeg(...both, ...tone(3), ...all, ...x264, file('two sounds.mkv')),
    ffmpeg(...quietFirst, ...mp3, '-q:a', '2', file('quiet.mp3')),
    copyFile(RECORDED_FILM, file('recorded.webm')),
  ])
  // Copied packets have to begin at a key picture, so pictures before 1.3 s stay in the file,
  // hidden.
  await ffmpeg('-ss', '1.3', '-i', file('clip.mp4'), '-c', 'copy', file('trimmed.mp4'))
  const broadcast = readFileSync(file('clip.ts'))
  // Transport streams can be put end to end as bytes; the clock starts again after the first 2 of
  // 4 s.
  writeFileSync(file('joined.ts'), Buffer.concat([broadcast, broadcast]))
  // The MP4 was written with `+faststart`, which puts its index at the front. Without that, the
  // first half could not be opened at all, and the test would not reach the point where it breaks
  // off.
  for (const name of ['clip.mp4', 'clip.mkv', 'clip.avi', 'voice.mp3']) {
    const whole = readFileSync(file(name))
    writeFileSync(file(`cut off ${name}`), whole.subarray(0, whole.length / 2))
  }
})
afterAll(async () => {
  await runtime.dispose()
  rmSync(dir, { recursive: true })
})

const nobody = () => {}
type Make = (output_path: string) => Effect.Effect<TaskResult, never, Services>
const size = { width: 64, height: 64 }
const picture: (name: string) => Make = (name) => (output_path) =>
  normalizeVideo('task', { input_path: file(name), output_path, ...size }, nobody)
const sound: (name: string) => Make = (name) => (output_path) =>
  normalizeAudio('task', { input_path: file(name), output_path }, nobody)
/**
 * The 1.5 s count from the start of the file: a sound that begins at 0.7 s leaves 0.8 s.
 */
const trimmed: (name: string) => Make = (name) => (output_path) =>
  trimAudio('task', { input_path: file(name), output_path, duration_seconds: 1.5 }, nobody)
const mixed: (video: string, audio: string) => Make = (video, audio) => (output_path) =>
  muxAudioVideo('task', { video_path: file(video), audio_path: file(audio), output_path }, nobody)
const joined: (...names: string[]) => Make =
  (...names) =>
  (output_path) =>
    concatSegments('task', { segments: names.map(file), output_path })

// The numbers are the seconds of picture and sound expected in the output, null where there is no
// such track. Normalised clips end with the picture, so 1.8 s of sound become 1.5. Joined clips
// keep their longer track: with 1 s of picture and 2 s of sound in both, the second picture runs
// from 2 to 3 s and the sound ends at 4.
test.each<[string, Make, string, picture: number | null, sound: number | null]>([
  ['a picture that ends before the sound', picture('long sound.flv'), 'mp4', 1.5, 1.5],
  ['a second sound that lasts longer', picture('two sounds.mkv'), 'mp4', 2, 2],
  ['a clock that begins late', picture('late clock.webm'), 'mp4', 2, 2],
  ['a last picture that stays', picture('recorded.webm'), 'mp4', 2.4, 2.4],
  ['two broadcasts in one file', picture('joined.ts'), 'mp4', 4, 4],
  ['a sound with a pause', sound('pause.m4a'), 'wav', null, 2],
  ['a sound that seems longer than it is', sound('quiet.mp3'), 'wav', null, 4],
  ['a part of a sound that begins late', trimmed('late sound.mp4'), 'wav', null, 0.8],
  ['a sound of untold length', mixed('long sound.mp4', 'no length.webm'), 'mp4', 1, 1],
  ['joined clips that end in sound alone', joined('long sound.mp4', 'long sound.mp4'), 'mp4', 3, 4],
  ['joined AVI files', joined('clip.avi', 'clip.avi'), 'avi', 4, 4],
])('%s: nothing is missing', async (name, make, extension, pictureSecs, soundSecs) => {
  const output = file(`${name}.${extension}`)
  expect(await runtime.runPromise(make(output))).toMatchObject({ error: null })
  const { read } = await runtime.runPromise(FfmpegRunner.use((runner) => runner.inspect(output)))
  const near = (secs: number | null) => secs && expect.closeTo(secs, 0.7) // within a tenth
  expect(read).toMatchObject({ pictureSecs: near(pictureSecs), soundSecs: near(soundSecs) })
})

const BREAKS_OFF = /^FfmpegError: The file ends after [\d.]+ s instead of \d/
test.each<[string, Make, RegExp]>([
  ['clip.mp4', picture('cut off clip.mp4'), BREAKS_OFF],
  ['clip.avi', picture('cut off clip.avi'), BREAKS_OFF],
  ['voice.mp3', sound('cut off voice.mp3'), BREAKS_OFF],
  ['a part of it.wav', trimmed('cut off clip.mkv'), BREAKS_OFF],
  ['one of several.mp4', joined('clip.mp4', 'cut off clip.mp4'), BREAKS_OFF],
  ['another codec.mp4', joined('clip.mp4', 'other codec.mp4'), /other codec.mp4 can't be joined/],
  ['hidden pictures.mp4', joined('trimmed.mp4', 'trimmed.mp4'), /doesn't fit the others/],
])('a file that breaks off or does not fit is refused: %s', async (name, make, error) => {
  // The prefix keeps the output apart from sources such as clip.mp4, which would otherwise exist
  // already.
  const output = file(`refused ${name}`)
  const result = await runtime.runPromise(make(output))
  expect(result.error).toMatch(error)
  expect(existsSync(output)).toBe(false)
})

/** Those of one channel between two seconds. */
async function samplesOf(path: string, from = 0, to = 60) {
  const part = `atrim=${from}:${to},pan=mono|c0=c0`
  const bytes = await ffmpeg('-i', path, '-af', part, '-f', 'f32le', '-')
  // Copied first, because a Node buffer can be a view into a larger pool, whose other bytes would
  // be read as samples.
  return new Float32Array(Uint8Array.from(bytes).buffer)
}

/** In decibels. */
async function loudnessOf(...part: Parameters<typeof samplesOf>) {
  const samples = await samplesOf(...part)
  const energy = samples.reduce((sum, sample) => sum + sample ** 2, 0)
  // A mean energy of 0.0001 gives -40. Complete silence gives minus infinity, and a part without
  // samples NaN, which fails the comparisons.
  return 10 * Math.log10(energy / samples.length)
}

const voice = join(import.meta.dirname, '../voice/speechThenTone.ogg')
const speech = ['-ss', '1', '-t', '4', '-i', voice]

async function normalised(name: string, sound: string[], filter = 'anull') {
  // Both channels carry the first one, so the single channel that samplesOf reads speaks for both.
  const stereo = `${filter},pan=stereo|c0=c0|c1=c0`
  await ffmpeg(...pictures(6), ...sound, '-af', stereo, '-shortest', ...x264, file(name))
  const output = file(`normalised ${name}`)
  expect(await runtime.runPromise(picture(name)(output))).toMatchObject({ error: null })
  return output
}

test('hiss of -40 dB, as of clips in which nobody speaks, stays far below speech', async () => {
  // Noise spread evenly up to 0.0173 has a mean energy of 0.0173 squared / 3, about 0.0001, hence
  // -40 dB.
  const hiss = ['-f', 'lavfi', '-i', 'anoisesrc=a=0.0173:d=4']
  const quiet = await loudnessOf(await normalised('hiss.mp4', hiss))
  const spoken = await loudnessOf(await normalised('speech.mp4', speech))
  expect(quiet - (await loudnessOf(file('hiss.mp4')))).toBeCloseTo(10, 0)
  // The hiss ends near -30 dB, so the speech has to lie above -22.
  expect(spoken - quiet).toBeGreaterThan(8)
})

test('hiss is raised no more than the louder sound after it', async () => {
  // The hiss lies near -55 dB and the horn, from 4 s on, near -23. Both parts must rise by the
  // same amount, within half a decibel; a gain that followed the quiet part would fail.
  const horn = '0.1*sin(3000*t)*gt(t,4)+0.003*(2*random(0)-1)'
  const output = await normalised('horn.mp4', ['-f', 'lavfi', '-i', `aevalsrc='${horn}':d=6`])
  const raisedBy = async (from: number, to: number) =>
    (await loudnessOf(output, from, to)) - (await loudnessOf(file('horn.mp4'), from, to))
  const horned = await raisedBy(4.1, 5.9)
  expect(horned).toBeGreaterThan(3)
  expect(await raisedBy(0.1, 3.9)).toBeCloseTo(horned, 0)
})

test('a clap hides no quiet speech, and is neither cut off nor late', async () => {
  // The speech becomes 30 times quieter, about 30 dB, and a tone of 0.9 sounds from 2 to 2.1 s.
  // That peak leaves room for less than 1 dB, so the speech can rise by 10 dB only if the peak is
  // held down separately.
  const clap = "aeval='val(0)/30+0.9*sin(6000*t)*between(t,2,2.1)'"
  const output = await normalised('clap.mp4', speech, clap)
  const raised = (await loudnessOf(output, 2.5, 4)) - (await loudnessOf(file('clap.mp4'), 2.5, 4))
  expect(raised).toBeCloseTo(10, 0)
  const samples = await samplesOf(output)
  const peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0)
  expect(peak).toBeLessThan(0.85)
  // There must be exactly one click, within 0.005 s of its place in the source.
  expect(await clickTimes(output)).toEqual([expect.closeTo(2, 2)])
})
