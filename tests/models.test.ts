/*
 * Starts one host on a resources folder built for these tests and checks how it copes with damaged
 * ONNX models. The work must first be refused while no releases can be had, then succeed once a
 * release host answers. The host, its video and the release address are shared, so every test
 * begins by pointing that address at a free port and later sets a release host of its own.
 */
import { copyFile, cp, mkdir, mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { setReleaseHost } from '../host/lib/assets/assetManifest'
import { freePort, rootDir } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { startHostAlone } from './support/host'
import { startReleaseHost } from './support/releaseHost'
import { removeFolder } from './support/removeFolder'

const models = join(rootDir, 'resources/models')
/**
 * The intact model has three uses: it is the source of the damaged copies, the measure for the
 * fetched file, and the wrong content for the English encoder.
 */
const cutFinder = join(models, 'v1/autoshot.onnx')

/** What ships here: no model for cuts, and one for English that ends the process which loads it. */
let resourcesDir: string
let app: Awaited<ReturnType<typeof startHostAlone>>
let video: string

beforeAll(async () => {
  resourcesDir = await mkdtemp(join(tmpdir(), 'quorvane-resources-'))
  for (const speech of ['stt-vi', 'stt-en']) {
    await cp(join(models, speech), join(resourcesDir, 'models', speech), { recursive: true })
  }
  // This must follow the loop, which would otherwise put the real encoder back over it.
  await cp(cutFinder, join(resourcesDir, 'models/stt-en/v1/encoder.int8.onnx'))

  app = await startHostAlone({ resourcesDir })
  video = join(app.folder, 'Live.mp4')
  // Two shots of 2 seconds at 30 frames a second put the one cut at frame 60.
  const sources = ['testsrc=d=2:', 'smptebars=d=2:'].flatMap((shot) => [
    ...['-f', 'lavfi', '-i', `${shot}s=90x160:r=30`],
  ])
  // The sound is silent while mod(t,2) is at most 1, so the tone is heard from second 1 to 2 and
  // from 3 to 4.
  const tone = ['-f', 'lavfi', '-i', "aevalsrc='0.5*sin(2*PI*440*t)*gt(mod(t,2),1)':s=16000:d=4"]
  await ffmpeg(...sources, ...tone, '-filter_complex', '[0][1]concat', ...x264, video)
})
afterAll(async () => {
  await app.stop()
  await removeFolder(resourcesDir)
})

const loseReleases = async () => setReleaseHost(`http://127.0.0.1:${await freePort()}`)
const refusal = { name: 'OnnxError', reason: 'model_damaged' }

const detect = (input_path: string) =>
  app.invoke('scene_detect', { taskId: 'search', input: { input_path, threshold: 0.5 } })

// The first damage keeps 2000 bytes. The second flips the lowest bit of byte 3887 and keeps the
// length, so a check of the size would not notice it.
test.each<[string, (model: Buffer) => Buffer]>([
  ['cut short', (model) => model.subarray(0, 2000)],
  ['altered where it still loads', (model) => model.fill((model[3887] ?? 0) ^ 1, 3887, 3888)],
])('a model that is %s is fetched anew once that is possible', async (name, damage) => {
  const film = join(app.folder, `${name}.mp4`) // one that was searched before needs no model
  await copyFile(video, film)
  const model = join(app.userData, 'assets/v1/models/autoshot.onnx')
  await mkdir(dirname(model), { recursive: true })
  await writeFile(model, damage(await readFile(cutFinder)))
  await loseReleases()
  // The refusal has to come first: it proves that the damage was noticed and that the later
  // success needs the fetch.
  await expect(detect(film)).rejects.toMatchObject(refusal)

  setReleaseHost((await startReleaseHost()).address)
  expect((await detect(film)).cuts).toMatchObject([{ frame: 60 }])
  expect(await readFile(model)).toEqual(await readFile(cutFinder))
})

test('a model that ships damaged fails only what needs it, and is fetched once for all of that', async () => {
  const analyze = (language: string) =>
    app.invoke('voice:analyze_ref', { filePath: video, language })
  await loseReleases()
  // English is expected to reject, and Promise.all would then lose the Vietnamese result.
  const [english, vietnamese] = await Promise.allSettled([analyze('en'), analyze('vi')])
  expect(english).toMatchObject({ reason: refusal })
  expect(vietnamese).toMatchObject({ value: { tokens: [' mua', ' cho'] } })

  const releases = await startReleaseHost()
  setReleaseHost(releases.address)
  // Two requests at the same time must share one download, and the list below also shows that the
  // other English files are not fetched again.
  const heard = await Promise.all([analyze('en'), analyze('en')])
  expect(heard.map(({ text }) => text)).toEqual(['who more', 'who more'])
  expect(releases.requests).toEqual(['/models/stt-en/v1/encoder.int8.onnx'])
})
