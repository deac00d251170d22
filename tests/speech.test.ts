/*
 * Has the host listen to made sounds and checks the times, words and refusals it answers with. One
 * host and one clip serve every test, and the tests depend on their order: the first puts a model
 * into the stt folder of the user data, the second listens with it, and the third deletes it.
 * Requests go through app.invoke, while the temporary folder shows from outside whether a sound is
 * still kept.
 */
import { appendFile, cp, mkdir, readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { rootDir } from './support/application'
import { ffmpeg, makeEndlessSound, x264 } from './support/clips'
import { startHostAlone } from './support/host'

let app: Awaited<ReturnType<typeof startHostAlone>>
let clip: string
/** Where the host keeps the sound while it listens. */
let temporary: string

beforeAll(async () => {
  app = await startHostAlone()
  temporary = join(app.folder, 'temporary')
  await mkdir(temporary)
  // The host runs in this process, so its tmpdir() follows these variables: TMPDIR on POSIX, TEMP
  // on Windows.
  for (const name of ['TMPDIR', 'TEMP']) vi.stubEnv(name, temporary)

  clip = join(app.folder, "-cà phê, 'sáng' 100%.mp4")
  const picture = ['-f', 'lavfi', '-i', 'color=s=16x16:r=10:d=3']
  // The tone sounds for the first 0.4 s of each of its 2 seconds. The offset of 1 s moves it to
  // 1–1.4 s and 2–2.4 s of the picture, which begins at 0. The times expected below come from
  // this.
  const tone = "aevalsrc='0.5*sin(2*PI*440*t)*lt(mod(t,1),0.4)':s=16000:d=2"
  const lateTone = ['-itsoffset', '1', '-f', 'lavfi', '-i', tone]
  await ffmpeg(...picture, ...lateTone, ...x264, clip)
})
afterAll(async () => {
  vi.unstubAllEnvs()
  await app.stop()
})

const models = join(rootDir, 'resources/models')
const downloaded = (folder: string) => join(app.userData, 'assets/v1', folder)

/** Downloads the small model of a language, with a note in it as long as models are that know words. */
async function downloadLargeModel(published: string, folder: string) {
  await cp(join(models, published), downloaded(folder), { recursive: true })
  const note = Buffer.concat([Buffer.of(0x32, 0xc0, 0x84, 0x3d), Buffer.alloc(1_000_000)])
  await appendFile(join(downloaded(folder), 'encoder.int8.onnx'), note)
}

const transcribe = (filePath: string) => app.invoke('voice:transcribe_segments', { filePath })
const analyze = (filePath: string, language: string) =>
  app.invoke('voice:analyze_ref', { filePath, language })

/**
 * With a precision of 1 the difference must stay below 0.05 s: 1.04 passes for 1, 1.06 does not.
 */
const near = (secs: number): number => expect.closeTo(secs, 1)

test('speech has its times against the picture, in captions and in an analysis', async () => {
  await downloadLargeModel('stt-vi/v1', 'stt')
  // FFmpeg does not start the clock of an MPEG-TS file at zero by default, so equal times for both
  // files show that they are counted from the picture.
  const broadcast = join(app.folder, 'broadcast.ts')
  await ffmpeg('-i', clip, '-c', 'copy', broadcast)
  for (const { segments } of await Promise.all([transcribe(clip), transcribe(broadcast)])) {
    const times = segments.map(({ startSec, endSec }) => [startSec, endSec])
    expect(times).toEqual([
      [near(1), near(1.4)],
      [near(2), near(2.4)],
    ])
  }
  const { text, timestamps, speech } = await analyze(clip, 'en')
  expect({ text, timestamps }).toEqual({ text: 'who more', timestamps: [near(1), near(2)] })
  expect(speech).toEqual([]) // a tone is none
  expect(await readdir(temporary)).toEqual([])
})

test('of a part of a film, only that is listened to, and the times stay those of the film', async () => {
  // Each part holds one tone. Counted from the start of the part, the tones would begin at 0.5 and
  // 0.4 s instead of 1 and 2.
  const timesIn = async (startSec: number, endSec: number) => {
    const part = { startSec, endSec }
    const { segments } = await app.invoke('voice:transcribe_segments', { filePath: clip, part })
    return segments.map(({ startSec, words = [] }) => [startSec, words[0]?.startSec])
  }
  expect(await timesIn(0.5, 1.8)).toEqual([[near(1), near(1)]])
  expect(await timesIn(1.6, 3)).toEqual([[near(2), near(2)]])
})

test('a model that knows no words makes no captions', async () => {
  const knows = () => app.invoke('stt:knows_words', { language: 'vi' })
  expect(await knows()).toBe(true)
  await rm(downloaded('stt'), { recursive: true })
  expect(await knows()).toBe(false)
  const refusal = { name: 'OnnxError', reason: 'knows_no_words' }
  await expect(transcribe(clip)).rejects.toMatchObject(refusal)
})

test('languages without a model are refused', async () => {
  // Having a model is less than knowing words: vi still has one here, although the test before
  // deleted the downloaded one.
  const languages = ['vi', 'en', 'fr']
  const has = languages.map((language) => app.invoke('stt:has_model', { language }))
  expect(await Promise.all(has)).toEqual([true, true, false])
  await expect(analyze(clip, 'fr')).rejects.toThrow('Unsupported STT language: fr')
})

test.skipIf(process.platform === 'win32')(
  'work ends when it is cancelled or its page has gone, and leaves no file',
  async () => {
    const endless = join(app.folder, 'endless.wav')
    await makeEndlessSound(endless)
    const listening = app.invoke('voice:transcribe_segments', { filePath: endless, taskId: 'a' })
    // The handler is attached before the task is cancelled, so the rejection cannot go unhandled
    // while other calls are awaited.
    const end = expect(listening).rejects.toMatchObject({ name: 'CancelledError' })
    await expect.poll(() => readdir(temporary)).toHaveLength(1)
    await app.invoke('cancel_task', { taskId: 'a' })
    await end
    // This is not polled, because the file must be gone by the time the request rejects. After the
    // reload below there is no such answer to wait for, so that check polls.
    expect(await readdir(temporary)).toEqual([])

    transcribe(endless).catch(() => {})
    await expect.poll(() => readdir(temporary)).toHaveLength(1)
    await app.reload()
    await expect.poll(() => readdir(temporary)).toEqual([])
  },
)
