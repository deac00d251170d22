/*
 * Drives the editor's timeline with a real mouse and keyboard and reads the result from where the
 * clips stand on the page. One project is opened once for all tests: three texts on the first of
 * twenty lanes, and a photo in the library. Helpers turn seconds and lanes into places on the
 * page, and clips() turns places back into short descriptions. Each test has to undo what it did,
 * since the next one starts from the same scene, with the same snapping and scroll position.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { KeyInput } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  DEFAULT_CLIP_TRANSFORM,
  type EditorClip,
  type EditorScene,
  type SavedAsset,
} from '../common/editor'
import { invoke, startApplication } from './support/application'
import { drawPng } from './support/clips'
import { signIn } from './support/signIn'

const LANES = 20
/** As the timeline opens. */
const PX_PER_SECOND = 48
/**
 * The mouse helpers multiply by this to reach lower lanes, so it has to match the height that the
 * page draws.
 */
const LANE_PX = 56

/**
 * The content is also the id. It has to be a single letter, because clips() calls any clip with a
 * longer id "new".
 */
const text = (content: string, startSec: number): EditorClip => ({
  id: content,
  trackId: '0',
  assetId: '',
  startSec,
  durationSec: 2,
  inSec: 0,
  outSec: 2,
  transform: DEFAULT_CLIP_TRANSFORM,
  volume: 1,
  speed: 1,
  fadeInSec: 0,
  fadeOutSec: 0,
  text: {
    content,
    fontFamily: 'sans-serif',
    fontSize: 96,
    fontWeight: 700,
    color: '#ffffff',
    align: 'center',
    background: null,
    stroke: null,
  },
})

/** Three texts, one after the other on the first of twenty lanes. */
const SCENE: EditorScene = {
  version: 1,
  projectName: 'Áo',
  assets: [],
  tracks: Array.from({ length: LANES }, (_, index) => ({
    id: `${index}`,
    kind: 'visual',
    name: `Dòng hình ${LANES - index}`,
    hidden: false,
    locked: false,
    muted: false,
  })),
  clips: [text('A', 0), text('B', 2), text('C', 4)],
}
const AS_IT_WAS = ['A 0-2', 'B 2-4', 'C 4-6']

let app: Awaited<ReturnType<typeof startApplication>>
let address: string
beforeAll(async () => {
  app = await startApplication()
  const request = { name: 'Áo', parentPath: app.folder }
  const { id, dir = '' } = await invoke(app.page, 'create_project', request)
  const filePath = join(dir, 'editor', 'media', 'photo', 'photo.png')
  await mkdir(dirname(filePath), { recursive: true })
  // Drawn at 18 by 32, the size that the asset below states.
  await writeFile(filePath, await drawPng('color=red:s=18x32'))
  const photo: SavedAsset = {
    id: 'photo',
    name: 'photo.png',
    kind: 'image',
    filePath,
    durationSec: 5,
    width: 18,
    height: 32,
  }
  const scene = JSON.stringify({ ...SCENE, assets: [photo] })
  // Written before the editor is opened, which then loads it as the saved scene.
  await writeFile(join(dir, 'editor', 'scene.json'), scene)
  await signIn(app)
  // A fixed size, as the tests click at computed places and one of them relies on the timeline
  // being larger than the window.
  await app.page.setViewport({ width: 1366, height: 768 })
  address = new URL(`/projects/${id}/video-editor`, app.page.url()).href
  await app.page.goto(address)
  await app.page.waitForSelector('[data-clip]')
})
afterAll(() => app.stop())

/** What the timeline shows, as in "A 0-2", and with its lane where that isn't the first. */
const clips = () =>
  app.page.$$eval(
    '[data-slot=timeline-lane]',
    (lanes, second) =>
      lanes.flatMap((lane, index) => {
        // Measured from the lane's own edge, so the times hold also when the timeline has
        // scrolled. A clip's edge 96 px from there is at 96 / 48 = 2 seconds.
        const from = lane.getBoundingClientRect().left
        const at = (x: number) => Math.round(((x - from) / second) * 10) / 10
        return [...lane.querySelectorAll<HTMLElement>('[data-clip]')].map((clip) => {
          const { left, right } = clip.getBoundingClientRect()
          const id = clip.dataset.clip ?? ''
          // Ids of clips made during a test can't be foretold, so they share one name.
          const name = id.length === 1 ? id : 'new'
          return `${name} ${at(left)}-${at(right)}${index > 0 ? ` on ${index}` : ''}`
        })
      }),
    PX_PER_SECOND,
  )

/** Where a time of the first lane is on the page, before anything has scrolled. */
async function placeOf(sec: number) {
  const lanes = await app.page.waitForSelector('[data-slot=timeline-lanes]')
  const { x = 0, y = 0 } = (await lanes?.boundingBox()) ?? {}
  // The middle of the first lane: second 5 is 240 px from the left edge and 28 px down.
  return [x + sec * PX_PER_SECOND, y + LANE_PX / 2] as const
}

/**
 * Presses at one time and releases at another. "lane" is where the drag begins and "lanes" how
 * many it goes down. Where the clip is grabbed decides what happens: near an edge it is trimmed,
 * elsewhere moved.
 */
async function drag(from: number, to: number, lanes = 0, lane = 0) {
  const [x, firstLane] = await placeOf(from)
  const y = firstLane + lane * LANE_PX
  const { mouse } = app.page
  await mouse.move(x, y)
  await mouse.down()
  await mouse.move(x + (to - from) * PX_PER_SECOND, y + lanes * LANE_PX, { steps: 5 })
  await mouse.up()
}

async function press(keys: string) {
  const { keyboard } = app.page
  // Reversed so that the key comes first and the modifier may be missing: "Control+z" gives z and
  // Control, "s" gives s and nothing held. There is room for one modifier only.
  const [key = '', held] = keys.split('+').toReversed()
  if (held) await keyboard.down(held as KeyInput)
  await keyboard.press(key as KeyInput)
  if (held) await keyboard.up(held as KeyInput)
}

const clickAt = async (sec: number) => app.page.mouse.click(...(await placeOf(sec)))

/** Beside the clips, in the ruler. */
async function goTo(sec: number) {
  const [x, y] = await placeOf(sec)
  // Back up half a lane to the top of the first one, then 10 px more into the ruler.
  await app.page.mouse.click(x, y - LANE_PX / 2 - 10)
}

// A drag shifts a clip by the distance between its two times: C, grabbed at 5 and released at 8.5,
// goes from 4 to 7.5. B, moved by 2.1, would begin at 4.1 but snaps to 4, where C begins. The
// trims grab 2.4 px inside an edge. After a split neither half keeps the old id, so both are
// "new".
test.each<[string, () => Promise<unknown>, string[]]>([
  ['moved', () => drag(5, 8.5), ['A 0-2', 'B 2-4', 'C 7.5-9.5']],
  ['moved nearly to where another one begins', () => drag(3, 5.1), ['A 0-2', 'B 4-6', 'C 4-6']],
  ['moved to another lane', () => drag(1, 1, 2), ['B 2-4', 'C 4-6', 'A 0-2 on 2']],
  ['trimmed at its end', () => drag(5.95, 5), ['A 0-2', 'B 2-4', 'C 4-5']],
  ['trimmed at its start', () => drag(0.05, 1.05), ['A 1-2', 'B 2-4', 'C 4-6']],
  ['split', () => goTo(3).then(() => press('s')), ['A 0-2', 'new 2-3', 'new 3-4', 'C 4-6']],
])('a clip is %s, and one step back undoes it', async (_, act, expected) => {
  await act()
  await expect.poll(clips).toEqual(expected)
  // Once is enough, although the drag consisted of several mouse moves.
  await press('Control+z')
  await expect.poll(clips).toEqual(AS_IT_WAS)
})

test('a hand that trembles while it presses moves nothing, also where that could snap', async () => {
  const moved = ['A 0-2', 'B 2-4', 'C 4.1-6.1']
  await press('n') // or it would snap back at once
  // Just 4.8 px, which counts as a move while snapping is off.
  await drag(5, 5.1)
  await expect.poll(clips).toEqual(moved)
  // Snapping is on again, both for the next drag and for the tests that follow.
  await press('n')
  // Not even 2 px, with the end of B only 4.8 px away to snap to. C must stay at 4.1.
  await drag(5, 5.04)
  expect(await clips()).toEqual(moved)
  // A single step undoes the first drag, so the trembling one left no step of its own.
  await press('Control+z')
  await expect.poll(clips).toEqual(AS_IT_WAS)
})

// The video stands at 3, in the middle of B. Delete and Control+x leave a gap where B was, while
// Backspace closes it and C moves from 4 to 2. The copy from Control+d belongs at 4, where C
// already is, so it gets a new lane on top and the others become lane 1.
test.each<[string, string[]]>([
  ['q', ['A 0-2', 'B 3-4', 'C 4-6']],
  ['w', ['A 0-2', 'B 2-3', 'C 4-6']],
  ['Delete', ['A 0-2', 'C 4-6']],
  ['Backspace', ['A 0-2', 'C 2-4']],
  ['Control+x', ['A 0-2', 'C 4-6']],
  ['Control+d', ['new 4-6', 'A 0-2 on 1', 'B 2-4 on 1', 'C 4-6 on 1']],
])(
  'with the second clip selected, and the video in its middle, %s does what it says',
  async (keys, expected) => {
    await clickAt(2.5)
    // Comes after the click on the clip, which has to stay selected when the ruler is used.
    await goTo(3)
    await press(keys)
    await expect.poll(clips).toEqual(expected)
    await press('Control+z')
    await expect.poll(clips).toEqual(AS_IT_WAS)
  },
)

test('what is copied is pasted where the video stands, as often as the user likes', async () => {
  await press('Control+a')
  await press('Control+c')
  await goTo(6)
  await press('Control+v')
  await press('Control+v')
  // Both pastes begin at 6, as pasting doesn't move the video on, so every time appears twice.
  const pasted = ['new 6-8', 'new 6-8', 'new 8-10', 'new 8-10', 'new 10-12', 'new 10-12']
  await expect.poll(clips).toEqual([...AS_IT_WAS, ...pasted])
  // One step for each paste, however many clips it brought.
  await press('Control+z')
  await press('Control+z')
  await expect.poll(clips).toEqual(AS_IT_WAS)
})

/** From the library to a time of a lane. */
async function dropPhoto(sec: number, lane = 0) {
  const { mouse } = app.page
  const file = await app.page.waitForSelector('[data-slot=editor-media] [draggable=true]')
  const { x = 0, y = 0 } = (await file?.clickablePoint()) ?? {}
  const [at, firstLane] = await placeOf(sec)
  await mouse.move(x, y)
  await mouse.down()
  await mouse.move(at, firstLane + lane * LANE_PX, { steps: 5 })
  await mouse.up()
}

test('a file is dropped on a lane, right after what is there', async () => {
  await dropPhoto(6.1)
  // Dropped at 6.1, it snaps to the end of C at 6 and gets the 5 seconds of the saved photo.
  await expect.poll(clips).toEqual([...AS_IT_WAS, 'new 6-11'])
  await press('Control+z')
  await expect.poll(clips).toEqual(AS_IT_WAS)
})

test('photos make room for one that is dropped before them, and take along the texts over them', async () => {
  await dropPhoto(0.1, 1)
  await expect.poll(clips).toEqual([...AS_IT_WAS, 'new 0-5 on 1'])
  await dropPhoto(0.1, 1)
  // The new photo takes 0 to 5. The one that was there moves on by 5 seconds, and so do the three
  // texts over it.
  const roomy = ['A 5-7', 'B 7-9', 'C 9-11', 'new 0-5 on 1', 'new 5-10 on 1']
  await expect.poll(clips).toEqual(roomy)
  // Takes the second photo, from 5 to 10, back by 5.1 seconds, which ends at 0 and not before it.
  // The texts over it come along to their old times, and the other photo makes room.
  await drag(7, 1.9, 0, 1)
  await expect.poll(clips).toEqual([...AS_IT_WAS, 'new 0-5 on 1', 'new 5-10 on 1'])
  // One step for the drag with all that moved along, then one for each drop.
  await press('Control+z')
  await expect.poll(clips).toEqual(roomy)
  await press('Control+z')
  await press('Control+z')
  await expect.poll(clips).toEqual(AS_IT_WAS)
})

test('a clip is dragged past the end and down to the last lane, and stays as long as it is', async () => {
  const { mouse } = app.page
  const [x, y] = await placeOf(5)
  const box = await (await app.page.$('[data-slot=timeline-viewport]'))?.boundingBox()
  const { x: left = 0, y: top = 0, width = 0, height = 0 } = box ?? {}
  await mouse.move(x, y)
  await mouse.down()
  // The mouse stays down in the corner, so the timeline has to scroll by itself while the clip is
  // held there.
  await mouse.move(left + width - 5, top + height - 5, { steps: 5 })
  const farthest = async () =>
    /^C (\d+)[\d.]*-(\d+)[\d.]* on (\d+)$/.exec((await clips()).at(-1) ?? '')
  await expect
    .poll(async () => {
      const [, start, end, lane] = (await farthest()) ?? []
      // A window of 1366 px shows less than 29 seconds, and twenty lanes of 56 px are higher than
      // its 768 px, so neither goal can be reached without scrolling. Start and end are compared
      // in whole seconds, as they share the same fraction. Without a match the numbers are NaN and
      // the poll goes on.
      return Number(start) > 30 && Number(end) - Number(start) === 2 && Number(lane) === LANES - 1
    })
    .toBe(true)
  await mouse.up()
  await press('Control+z')
  // placeOf only holds while nothing has scrolled, so the next tests need the view back at its
  // beginning.
  await app.page.$eval('[data-slot=timeline-viewport]', (view) => view.scrollTo(0, 0))
  await expect.poll(clips).toEqual(AS_IT_WAS)
})

test('the space bar plays after a click, but presses what the keyboard has led to', async () => {
  const { page } = app
  const isThere = async (name: string) => (await page.$(`[aria-label="${name}"]`)) !== null
  await goTo(0)
  // Leaves the focus on a button by mouse, which the space bar must not press.
  await page.click('[data-slot=editor-timeline] [aria-label=Snapping]')
  await press('n') // as it was
  await press('Space')
  await expect.poll(() => isThere('Pause')).toBe(true)
  await press('Space')
  await expect.poll(() => isThere('Pause')).toBe(false)

  // From here the focus comes from the keyboard, so the space bar has to switch the row size and
  // not play.
  await press('Tab')
  expect(await isThere('Large rows')).toBe(true)
  await press('Space')
  await expect.poll(() => isThere('Comfortable rows')).toBe(true)
  expect(await isThere('Pause')).toBe(false)
  // Switches the rows back, since the other tests count on their height.
  await press('Space')
  await expect.poll(() => isThere('Large rows')).toBe(true)
})

test('no key changes what lies behind a dialog', async () => {
  const { page } = app
  await clickAt(2.5)
  await page.locator('button::-p-text(Export)').click()
  await page.waitForSelector('[role=dialog]')
  // With the focus taken out of the dialog, the keys are not caught by one of its own controls.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur())
  for (const keys of ['Delete', 'Backspace', 'Control+x']) await press(keys)
  await press('Escape')
  await page.waitForSelector('[role=dialog]', { hidden: true })
  expect(await clips()).toEqual(AS_IT_WAS)
  // Now the same key deletes B. It was still selected all along, so it was the dialog that kept
  // the keys from it.
  await press('Delete')
  await expect.poll(clips).toEqual(['A 0-2', 'C 4-6'])
  await press('Control+z')
  await expect.poll(clips).toEqual(AS_IT_WAS)
})

test('what is typed after a text was added or pressed several times is what it says', async () => {
  const { page } = app
  // Only selected clips are listed, so a list of one also shows that nothing else is selected. The
  // comma after the content makes sure that no more text follows.
  const texts = () =>
    page.$$eval('[data-clip][aria-selected=true]', (all) => all.map((clip) => clip.ariaLabel))
  await page.click('nav button::-p-text(Text)')
  await page.click('button::-p-text(New text)')
  await page.keyboard.type('Sale 50 %')
  await expect.poll(texts).toEqual([expect.stringContaining('Text: Sale 50 %,')])
  await press('Escape')
  await page.click('[data-clip=C]')
  await expect.poll(texts).toEqual([expect.stringContaining('Text: C,')])

  // Presses the text shown in the preview, which is the added one and not C, although C is
  // selected. The third click leaves its content marked, so typing replaces it.
  await page.click('[data-slot=preview-frame]', { count: 3 })
  await page.keyboard.type('Áo dài S')
  await expect.poll(texts).toEqual([expect.stringContaining('Text: Áo dài S,')])
  await press('Control+z')
  await expect.poll(texts).toEqual([expect.stringMatching(/^Text: Áo dài ?,/)])
  // On a slow computer each letter is a step. However often it is pressed there, nothing else changes.
  for (const _ of 'Áo dài S, and more') await press('Control+z')
  // More steps back than letters were typed, yet they stop at the text as it was before this
  // typing.
  await expect.poll(texts).toEqual([expect.stringContaining('Text: Sale 50 %,')])
  await press('Escape')
  // Outside the text, steps go through the whole video again, and two of them remove the added
  // text.
  await press('Control+z')
  await press('Control+z')
  await expect.poll(clips).toEqual(AS_IT_WAS)
  // The spaces that were typed must not have started the video.
  expect(await page.$('[aria-label=Pause]')).toBeNull()
})

test('the keyboard leads through the clips, and goes on beside one that it deletes', async () => {
  const { page } = app
  const focused = () =>
    page.evaluate(() => {
      const { dataset, ariaSelected, ariaValueText } = document.activeElement as HTMLElement
      // The playhead is known by its time, a clip by its id and whether it is selected.
      return ariaValueText ?? `${dataset.clip}${ariaSelected === 'true' ? ' selected' : ''}`
    })
  await goTo(0)
  await clickAt(1)
  // Each key starts from where the last one led. Deleting B moves the focus to C without selecting
  // it, so the second Delete finds nothing to delete, and one Control+z is enough to bring B back.
  // Tab then leads to the playhead, where Shift+ArrowRight goes on by a second and End to where C
  // ends.
  for (const [keys, expected] of [
    ['ArrowRight', 'B selected'],
    ['Delete', 'C'],
    ['Delete', 'C'],
    ['ArrowLeft', 'A selected'],
    ['Control+z', 'A selected'],
    ['Tab', '0:00.0'],
    ['Shift+ArrowRight', '0:01.0'],
    ['End', '0:06.0'],
    ['Shift+Tab', 'A selected'],
  ] as const) {
    await press(keys)
    // The message names the key at which the sequence failed.
    await expect.poll(focused, { message: keys }).toBe(expected)
  }
  expect(await clips()).toEqual(AS_IT_WAS)

  await clickAt(1)
  await page.click('[data-slot=tooltip-trigger]::-p-text(Delete)')
  // Deleting with the button also leads the focus on to the next clip, instead of leaving it on
  // the button.
  await expect.poll(focused).toBe('B')
  await press('Control+z')
  await expect.poll(clips).toEqual(AS_IT_WAS)
})

test('whoever means a file of the library deletes no clip', async () => {
  const { page } = app
  // The library still shows the texts after an earlier test, and the photo is under Media.
  await page.click('nav button::-p-text(Media)')
  await clickAt(2.5)
  // B stays selected while the focus goes to a file, so the focus has to decide what the keys
  // mean.
  await page.focus('[data-asset] button')
  for (const keys of ['Delete', 'Backspace']) await press(keys)
  expect(await clips()).toEqual(AS_IT_WAS)
  // Back on the clip, the same key works again, which shows that only the focus had held it back.
  await clickAt(2.5)
  await press('Delete')
  await expect.poll(clips).toEqual(['A 0-2', 'C 4-6'])
  await press('Control+z')
  await expect.poll(clips).toEqual(AS_IT_WAS)
})
