/*
 * Drives the video editor in a real page and compares what it shows with what it writes to the
 * project's folder. Most tests first write a `scene.json` by hand with `put`, then open the
 * project, so the editor starts from a known scene; what it saves is polled for, since saving
 * happens some time after the action. One application serves the whole run, so each test makes
 * projects of its own, while the page and its window size carry over from one test to the next.
 */
import { mkdir, readdir, readFile, rm, utimes, writeFile } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { KeyInput } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { EditorScene, SavedAsset } from '../common/editor'
import { DEFAULT_TEXT_SPEC } from '../ui/areas/editor/document/overlays'
import { sampleClip, sampleDocument } from '../ui/areas/editor/gallery/sampleDocument'
import { invoke, startApplication } from './support/application'
import { drawPng } from './support/clips'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
})
afterAll(() => app.stop())

async function put(path: string, content: string | Buffer) {
  await mkdir(dirname(path), { recursive: true })
  await writeFile(path, content)
  return path
}

test('what the user has imported is copied into its project, and what no video uses goes to the trash', async () => {
  const { page, folder } = app
  const { id, dir = '' } = await invoke(page, 'create_project', { name: 'Áo', parentPath: folder })
  const pictureAt = (filePath: string): SavedAsset => ({
    id: basename(filePath, '.png'),
    name: basename(filePath),
    kind: 'image',
    durationSec: 5,
    width: 16,
    height: 9,
    filePath,
  })
  const png = await drawPng('color=red:s=16x9')
  const photo = pictureAt(await put(join(folder, 'phone', 'photo.png'), png))
  const named = pictureAt(await put(join(folder, 'phone', 'named.png'), png))
  // As when the application has ended before it was copied.
  const files = [{ projectDir: dir, assetId: photo.id, path: photo.filePath ?? '' }]
  await invoke(page, 'editor:note_imports', files)

  // Neither picture lies in the project, but only `photo` was noted as an import. It alone gets a
  // new path below, while `named` keeps the one in `phone`.
  const assets = [named, photo]
  const scene: EditorScene = { version: 1, projectName: '', tracks: [], clips: [], assets }
  const sceneFile = await put(join(dir, 'editor', 'scene.json'), JSON.stringify(scene))
  // The times are in seconds since 1970, which makes the scene far older than the film that is put
  // beside it next.
  await utimes(sceneFile, 0, 0)
  const media = join(dir, 'editor', 'media')
  // No asset of the scene has the id `removed`, so this folder belongs to nothing.
  await put(join(media, 'removed', 'old.mp4'), 'old film')

  await signIn(app)
  await page.goto(new URL(`/projects/${id}/scene-workflow`, page.url()).href)
  const copy = join(media, 'photo', 'photo.png')
  const saved = async () => JSON.parse(await readFile(sceneFile, 'utf8')).assets
  await expect.poll(saved).toEqual([named, { ...photo, filePath: copy }])
  expect(await readFile(copy)).toEqual(png)
  // One call with one path. The call is just recorded here, so the folder is still listed
  // afterwards.
  await expect.poll(() => app.callsOf('trash')).toEqual([[join(media, 'removed')]])
  expect((await readdir(media)).toSorted()).toEqual(['photo', 'removed'])
})

test('a film that is pasted into another project stays there when its own one is deleted', async () => {
  const { page, folder } = app
  const [first, second] = [
    await invoke(page, 'create_project', { name: 'First', parentPath: folder }),
    await invoke(page, 'create_project', { name: 'Second', parentPath: folder }),
  ]
  const png = await drawPng('color=red:s=16x9')
  const filePath = await put(join(first.dir ?? '', 'editor', 'media', 'photo', 'photo.png'), png)
  const photo = { id: 'photo', name: 'photo.png', kind: 'image', filePath } as const
  const { tracks, clips } = sampleDocument([sampleClip('a', 0, 5, { assetId: 'photo' })])
  const assets = [{ ...photo, durationSec: 5, width: 16, height: 9 }]
  const scene: EditorScene = { version: 1, projectName: '', tracks, clips, assets }
  await put(join(first.dir ?? '', 'editor', 'scene.json'), JSON.stringify(scene))

  // Control stays down across the keys: `keys('a', 'c')` selects everything and then copies it.
  // Waiting for the lanes first keeps the keys from reaching a page that has no timeline yet.
  const keys = async (...pressed: string[]) => {
    await page.waitForSelector('[data-slot=timeline-lanes]')
    await page.keyboard.down('Control')
    for (const key of pressed) await page.keyboard.press(key as KeyInput)
    await page.keyboard.up('Control')
  }
  await page.goto(new URL(`/projects/${first.id}/video-editor`, page.url()).href)
  await page.waitForSelector('[data-clip]')
  await keys('a', 'c')
  // Changes the route within the same document, where `goto` would load the page anew. `pushState`
  // fires no `popstate` of its own, so the event is sent by hand.
  await page.evaluate((path) => {
    history.pushState(null, '', path)
    dispatchEvent(new PopStateEvent('popstate'))
  }, `/projects/${second.id}/video-editor`)
  // The first project's clip has to be gone before pasting, or the keys could still reach the
  // first project.
  await page.waitForSelector('[data-clip]', { hidden: true })
  await keys('v')
  const copy = join(second.dir ?? '', 'editor', 'media', 'photo', 'photo.png')
  const saved = async () => readFile(join(second.dir ?? '', 'editor', 'scene.json'), 'utf8')
  await expect
    .poll(async () => JSON.parse(await saved()).assets)
    .toMatchObject([{ filePath: copy }])
  // Deleted only once the second scene names its own copy; the bytes read next can then come from
  // nowhere else.
  await rm(first.dir ?? '', { recursive: true })
  expect(await readFile(copy)).toEqual(png)
})

test.each([
  [1366, 768],
  [683, 384], // of a screen of that size, on which the user has made all twice as large
])('in a window of %i × %i, a large preview covers nothing', async (width, height) => {
  const { page, folder } = app
  const { id } = await invoke(page, 'create_project', { name: `${width}`, parentPath: folder })
  await page.setViewport({ width, height })
  await page.goto(new URL(`/projects/${id}/video-editor`, page.url()).href)
  await page.locator('[data-slot=editor-preview] [aria-haspopup=menu]').click()
  await page.locator('[role=menuitemradio]::-p-text(200%)').click()
  // The open menu would otherwise still lie over the parts that are measured.
  await page.waitForSelector('[role=menuitemradio]', { hidden: true })
  async function placeOf(part: string) {
    // The caller closes the bracket, so that it can go on with a descendant: `preview]
    // [aria-label=Play]` becomes `[data-slot=editor-preview] [aria-label=Play]`.
    const element = await page.$(`[data-slot=editor-${part}`)
    // A part that is missing or not displayed measures as 0 to 0. For the Play button this fails
    // the check that it begins to the right of the preview's edge.
    const { x = 0, width = 0 } = (await element?.boundingBox()) ?? {}
    return { left: x, right: x + width }
  }
  const inspector = await placeOf('inspector]')
  const preview = await placeOf('preview]')
  const play = await placeOf('preview] [aria-label=Play]')
  // From left to right come media, inspector and preview. Neighbours may touch, but not overlap.
  expect((await placeOf('media]')).right).toBeLessThanOrEqual(inspector.left)
  expect(inspector.right).toBeLessThanOrEqual(preview.left)
  expect(play.left).toBeGreaterThan(preview.left)
  expect(play.right).toBeLessThan(width)
})

/** Opens a new project that has a title, and tells where its lanes are. */
async function openTitle(name: string) {
  const { page, folder } = app
  const { id, dir = '' } = await invoke(page, 'create_project', { name, parentPath: folder })
  const text = sampleClip('text', 0, 4, { assetId: '', text: DEFAULT_TEXT_SPEC })
  const { tracks } = sampleDocument([])
  const scene: EditorScene = { version: 1, projectName: '', tracks, clips: [text], assets: [] }
  await put(join(dir, 'editor', 'scene.json'), JSON.stringify(scene))
  // The tests before leave a smaller window behind, and the callers click at fixed distances in
  // pixels from the lanes.
  await page.setViewport({ width: 1366, height: 768 })
  await page.goto(new URL(`/projects/${id}/video-editor`, page.url()).href)
  const lanes = await (await page.waitForSelector('[data-slot=timeline-lanes]'))?.boundingBox()
  if (!lanes) throw new Error('There is no timeline.')
  return { page, lanes }
}

test('a press below all lanes leads to that time, and the arrow keys lead on', async () => {
  const { page, lanes } = await openTitle('C')
  const playhead = () => page.$eval('[role=slider]', (slider) => slider.ariaValueText)
  // Selects the title, so that the press below has a selection to clear.
  await page.click('[data-clip]')
  await page.mouse.click(lanes.x + 96, lanes.y + lanes.height + 10)
  expect(await page.$$('[data-clip][aria-selected=true]')).toHaveLength(0)
  expect(await playhead()).toBe('0:02.0')
  // Takes the playhead one second back, from 2.0 to 1.0, though the slider itself was never
  // clicked: the press below the lanes is enough for the keys to work.
  await page.keyboard.press('PageDown')
  await expect.poll(playhead).toBe('0:01.0')
})

test('a command is found by its name, and the keys then go on where they were', async () => {
  const { page, lanes } = await openTitle('B')
  // In the test above, 96 pixels were two seconds, so 100 is a little later and well inside the
  // title of four seconds. A split needs the playhead within a clip.
  await page.mouse.click(lanes.x + 100, lanes.y - 10) // the time, above them

  await page.keyboard.down('Control')
  await page.keyboard.press('k')
  await page.keyboard.up('Control')
  // Keys typed before the field has the focus would go to the editor as shortcuts.
  await page.waitForSelector('[role=dialog] input:focus')
  await page.keyboard.type('cut')
  // Enter takes the highlighted option, so it must wait until the search has settled on it. "cut"
  // is not in the label, so more than the label is searched.
  await page.waitForSelector('[role=option][data-highlighted]::-p-text(Split)')
  await page.keyboard.press('Enter')
  await page.waitForSelector('[role=dialog]', { hidden: true })
  expect(await page.$$('[data-clip]')).toHaveLength(2)
  // Playing starts only if the focus has gone back from the closed dialog to the editor.
  await page.keyboard.press('Space')
  await page.waitForSelector('[aria-label=Pause]')
})
