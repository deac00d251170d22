/*
 * Compares what the video editor's preview draws and plays with what the exported file holds,
 * using a film whose pictures can be told apart by their grey. openEditor makes that film, writes
 * a project around it and registers watchPreview, which records greys and sounds inside the page.
 * The tests fetch this record with witness() and turn greys back into picture numbers with
 * numberOf. They share one application and page, but each creates a project of its own.
 */
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { EditorClip, EditorScene, SavedAsset } from '../common/editor'
import { sampleClip, sampleDocument } from '../ui/areas/editor/gallery/sampleDocument'
import { invoke, startApplication } from './support/application'
import { click, clickTimes, ffmpeg, numberedPictures, pictureNumbers, x264 } from './support/clips'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await signIn(app)
})
afterAll(() => app.stop())

const PICTURES = 50
const SECS = PICTURES / 30

/** What a test hears and sees of the page while it plays. */
interface Witness {
  heard: { when: number; samples: number[] }[]
  /** The greys in the middle of the picture, each as often as it was drawn anew. */
  seen: number[]
}

/**
 * Runs inside the page, so it can use nothing else from this module. What it records gets out
 * through the global witness.
 */
function watchPreview() {
  const witness: Witness = { heard: [], seen: [] }
  Object.assign(globalThis, { witness })
  const { start } = AudioBufferSourceNode.prototype
  AudioBufferSourceNode.prototype.start = function (when = 0, skippedSecs = 0) {
    // Spread into a plain array, since a Float32Array would not come out of the page as an array.
    const samples = [...(this.buffer?.getChannelData(0) ?? [])]
    // A busy computer leaves out the beginning of what comes late; the rest keeps its time.
    witness.heard.push({ when: when - skippedSecs, samples })
    start.call(this, when, skippedSecs)
  }
  requestAnimationFrame(function look() {
    // Asks for the next frame first, so even an error further down would not end the sampling.
    requestAnimationFrame(look)
    const canvas = document.querySelector<HTMLCanvasElement>('[data-slot=preview-frame] canvas')
    const middle = canvas?.getContext('2d')?.getImageData(canvas.width / 2, canvas.height / 2, 1, 1)
    if (middle) witness.seen.push(middle.data[0] ?? 0)
  })
}

/** Opens a project whose video has these clips of one film; each of its pictures has a grey of its own. */
async function openEditor(name: string, clips: EditorClip[], encode = x264) {
  const { page, folder } = app
  const filePath = join(folder, 'film.mp4')
  const source = [...numberedPictures(1, { pictures: PICTURES }), ...click(SECS)]
  // At most 12 pictures lie between key pictures, so most jumps into the film land on a picture
  // that needs earlier ones to be decoded.
  await ffmpeg(...source, ...encode, '-g', '12', filePath)
  const { id, dir = '' } = await invoke(page, 'create_project', { name, parentPath: folder })
  const film = { id: 'film', name: 'film.mp4', kind: 'video', filePath } as const
  const scene: EditorScene = {
    version: 1,
    projectName: name,
    tracks: sampleDocument([]).tracks,
    clips,
    assets: [{ ...film, durationSec: SECS, width: 16, height: 16 }],
  }
  await mkdir(join(dir, 'editor'), { recursive: true })
  await writeFile(join(dir, 'editor', 'scene.json'), JSON.stringify(scene))
  // Has to come before goto, as it only takes effect in documents loaded afterwards.
  await page.evaluateOnNewDocument(watchPreview)
  await page.goto(new URL(`/projects/${id}/video-editor`, page.url()).href)
  const witness = () => page.evaluate(() => (globalThis as unknown as { witness: Witness }).witness)
  return { page, dir, witness }
}

/**
 * Neighbouring numbers lie about 4.66 greys apart, and rounding absorbs small losses from
 * encoding: grey 93 gives 93 * 219 / 255 / 4 = 19.97, so 20.
 */
const numberOf = (grey: number) => Math.round((grey * 219) / 255 / 4)

test('the preview shows and plays what the exported file has', async () => {
  const { page, witness } = await openEditor('Greys', [
    sampleClip('plain', 0, 0.5, { inSec: 0.05 }),
    sampleClip('reversed', 0.5, 0.7, { inSec: 0.4, outSec: 1.1, reverse: true }),
    sampleClip('fast', 1.2, 0.4, { inSec: 0.5, outSec: 1.3, speed: 2 }),
    sampleClip('late', 1.6, 0.5),
  ])
  const file = join(app.folder, 'greys.mp4')
  app.answers.saveDialog.push(file)
  await page.locator('text/Export').click()
  await page.locator('text/MP4 - video').click()
  await page.waitForSelector('text/Video exported')
  await page.locator('[data-slot=dialog-footer] >>> ::-p-text(Close)').click()
  const exported = await pictureNumbers(file)
  // The clips last 0.5 + 0.7 + 0.4 + 0.5 = 2.1 seconds, which is 63 pictures at 30 a second. The
  // fast one takes 0.8 seconds of film at double speed, hence 0.4.
  expect(exported).toHaveLength(63)

  const latest = async () => numberOf((await witness()).seen.at(-1) ?? 0)
  await page.locator('aria/To the end').click()
  await expect.poll(latest).toBe(exported.at(-1))
  await page.locator('aria/To the start').click()
  await expect.poll(latest).toBe(exported[0])

  // Leaves out what was drawn while jumping to the end and back.
  const before = (await witness()).seen.length
  await page.locator('aria/Play').click()
  // Pause has to be seen first. The Play button is still there right after the click, so waiting
  // for it alone could return before anything has played.
  await page.waitForSelector('button[aria-label=Pause]')
  await page.waitForSelector('button[aria-label=Play]')
  const { seen, heard } = await witness()
  const shown = seen.slice(before).map(numberOf)
  let at = 0
  // Searches onward from the last match, so repeated and skipped pictures pass but a step
  // backwards doesn't: with 1, 2, 3 exported, 1, 1, 3 is fine, while in 3, 2 the 2 is a stray.
  const strays = shown.filter((number) => {
    const found = exported.indexOf(number, at) // a busy computer leaves some out
    at = Math.max(at, found)
    return found < 0
  })
  expect(strays).toEqual([])
  expect(shown.at(-1)).toBe(exported.at(-1))

  const times = heard.map(({ when }) => when - (heard[0]?.when ?? 0))
  // The pieces of sound must start exactly a quarter of a second apart. Only then do the samples,
  // joined end to end below, keep their times.
  expect(times).toEqual(times.map((_, index) => expect.closeTo(index / 4, 5)))
  const sound = join(app.folder, 'heard.f32')
  await writeFile(sound, new Float32Array(heard.flatMap(({ samples }) => samples)))
  const heardFile = join(app.folder, 'heard.wav')
  await ffmpeg('-f', 'f32le', '-ar', '48000', '-ac', '1', '-i', sound, heardFile)
  const clicks = await clickTimes(file)
  expect(clicks).toHaveLength(2)
  expect(await clickTimes(heardFile)).toEqual(clicks.map((time) => expect.closeTo(time)))
})

test('the preview shows the film that the user chooses, also where it gets the name and place of another', async () => {
  const { page, witness, dir } = await openEditor('Another film', [sampleClip('film', 0, 1)])
  // The plain grey, not a picture number. It is undefined while nothing has been drawn, so an
  // empty record can't pass for black.
  const latest = async () => (await witness()).seen.at(-1)
  const copy = join(dir, 'editor', 'media', 'film', 'film.mp4')
  const known = async (): Promise<SavedAsset> =>
    JSON.parse(await readFile(join(dir, 'editor', 'scene.json'), 'utf8')).assets[0]

  async function choose(colour: string, secs: number) {
    const film = join(app.folder, colour, 'film.mp4')
    await mkdir(dirname(film), { recursive: true })
    await ffmpeg('-f', 'lavfi', '-i', `color=${colour}:s=16x16:r=30:d=${secs}`, ...x264, film)
    app.answers.openDialog.push([film])
    // The file that the project knows has to be gone before the window gets the focus event, after
    // which the library offers to find it.
    await rm((await known()).filePath ?? '')
    await page.evaluate(() => dispatchEvent(new Event('focus')))
    await page.locator('[data-asset] >>> ::-p-text(Find the file)').click()
    // Both films end up at the same path, so only the length, 2 or 3 seconds, shows that the
    // second has replaced the first.
    await expect.poll(known).toMatchObject({ filePath: copy, durationSec: secs })
  }
  await choose('white', 2)
  await expect.poll(latest).toBe(255)
  await choose('black', 3)
  await expect.poll(latest).toBe(0)
})

test('where a film is damaged halfway, the picture before that stays, as in the exported file', async () => {
  // The expression is 0 for packets 0 to 24, which stay intact, and 1 from packet 25 on. The
  // backslash keeps ffmpeg from reading the comma as a separator.
  const damage = ['-bsf:v', `noise=amount=gte(n\\,${PICTURES / 2})`]
  const clips = [sampleClip('damaged', 0, SECS)]
  const { page, witness } = await openEditor('Damaged', clips, [...x264, ...damage])
  await page.locator('aria/To the end').click()
  const latest = async () => numberOf((await witness()).seen.at(-1) ?? 0)
  // Passes from picture 21 on, a little short of where the damage begins. An empty frame would
  // count as 0 and fail.
  await expect.poll(latest).toBeGreaterThan(PICTURES / 2 - 5)
})
