/*
 * Renders the whole inspector over a started editor work and checks which sections a clip gets and
 * how edits are undone. Before each test the work is started anew and filled with the same clips,
 * and selecting a clip decides what is rendered. The undo tests send key and focus events to the
 * real inputs, then compare the document with what is expected, and in one case the text field
 * too.
 */
import { act } from 'react'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import type { EditorClip } from '../../../../common/editor'
import '../../../gallery/fakeHost'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { fill, render } from '../../../testing/render'
import { changeClip, type EditorDocument, select } from '../document/editorDocument'
import { DEFAULT_TEXT_SPEC, makeOverlayClip } from '../document/overlays'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { type EditorWork, editorWork } from '../work/editorWork'
import { InspectorPanel } from './InspectorPanel'

/**
 * The content begins with a line break, so the test of typing also shows that the textarea keeps
 * it.
 */
const text = makeOverlayClip({
  trackId: 'v1',
  startSec: 30,
  durationSec: 4,
  text: { ...DEFAULT_TEXT_SPEC, content: '\nSale' },
})
/**
 * The order matters: the undo tests read the film as the first clip and the text as the last one.
 * The clip 'lost' names an asset that is not found, which leaves it without sections.
 */
const CLIPS = [
  sampleClip('film', 0, 8),
  sampleClip('photo', 8, 5, { assetId: 'photo' }),
  sampleClip('detached', 0, 8, { trackId: 'a1' }),
  sampleClip('lost', 20, 5, { assetId: 'gone' }),
  text,
]

let work: EditorWork
beforeEach(async () => {
  const own = await startWork([editorWork], { id: 'p1', dir: '/shop' })
  // What keepWorking returns is called when the test is over, so no work is carried into the next
  // one.
  onTestFinished(keepWorking(own, () => {}))
  work = workIn('/shop', editorWork) as EditorWork
  const { tracks, clips, assets } = sampleDocument(CLIPS)
  work.actions.edit((document: EditorDocument) => ({ ...document, tracks, clips, assets }))
  await render(<InspectorPanel />)
})

const choose = (...ids: string[]) => act(async () => work.actions.edit(select, ids))
const withVolume = (clip: EditorClip) => ({ ...clip, volume: 0.5 })
/**
 * Reads the headings in the order of the page, so the comparison below also checks the order of
 * the sections.
 */
const titles = () => [...document.querySelectorAll('h3')].map(({ textContent }) => textContent)

const PICTURE = ['Bố cục', 'Cắt khung', 'Ảnh trong ảnh', 'Màu sắc', 'Tách nền', 'Chuyển động']
const SOUND = ['Phát lại', 'Âm thanh', 'Tốc độ', 'Xử lý âm thanh']

test.each([
  { id: 'film', sections: [...PICTURE, ...SOUND, 'Mờ dần'] },
  { id: 'photo', sections: [...PICTURE, 'Mờ dần'] },
  { id: 'detached', sections: [...SOUND, 'Mờ dần'] },
  { id: text.id, sections: ['Chữ', 'Hiệu ứng chữ', 'Bố cục', 'Mờ dần'] },
  { id: 'lost', sections: [] },
])('a clip has what can be changed of it: $sections', async ({ id, sections }) => {
  // The film is selected first, so each row also shows that the last of several selected clips is
  // the one that counts.
  await choose('film', id)
  expect(titles()).toEqual(sections)
})

test('beside a sound stands nothing on still pictures', async () => {
  // Finding the text beside the film first keeps the second check from passing just because the
  // wording has changed.
  const told = () => document.body.textContent
  await choose('film')
  expect(told()).toContain('Đứng hình')
  await choose('detached')
  expect(told()).not.toContain('Đứng hình')
})

test('a key that is held down on a slider is one step back, and so is the next one', async () => {
  await choose('film')
  const slider = document.querySelector('input[aria-label="Nhanh / chậm"]')
  const tell = (type: string) =>
    act(async () => {
      slider?.dispatchEvent(new KeyboardEvent(type, { key: 'ArrowRight', bubbles: true }))
    })
  const times = () => {
    // The sample clip is a fallback for an empty list, which lets the fields be read without a
    // check.
    const [{ speed, durationSec } = sampleClip('', 0, 0)] = work.document.get().clips
    return [speed, durationSec]
  }
  // Five times keydown with no keyup between them is a key held down. Each adds 0.05 to the speed,
  // from 1 to 1.25, and the 8 seconds of the film become 8 / 1.25 = 6.4.
  for (const type of ['keydown', 'keydown', 'keydown', 'keydown', 'keydown', 'keyup']) {
    await tell(type)
  }
  expect(times()).toEqual([1.25, 6.4])
  // The keyup before this ended the first gesture, so this press is a gesture of its own.
  await tell('keydown')
  await tell('keyup')
  expect(times()[0]).toBe(1.3)
  // Takes back the single press, from 1.3 to 1.25. The next undo takes back all five presses of
  // the held key at once.
  work.actions.undo()
  expect(times()).toEqual([1.25, 6.4])
  work.actions.undo()
  expect(times()).toEqual([1, 8])
})

test('steps back are those of the field once something is typed, until the user leaves it', async () => {
  work.actions.edit(select, [text.id])
  await act(async () => work.actions.edit(changeClip, 'film', withVolume))
  const field = document.querySelector('textarea') as HTMLTextAreaElement
  const shown = () => {
    const { clips } = work.document.get()
    return [clips[0]?.volume, clips.at(-1)?.text?.content, field.value]
  }
  const press = (key: string) =>
    act(async () => {
      field.dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey: true, bubbles: true }))
    })
  // Nothing has been typed yet, so Ctrl+Z in the field reaches the document and brings the volume
  // of the film from 0.5 back to 1.
  await press('z')
  expect(shown()).toEqual([1, '\nSale', '\nSale'])
  await press('y')
  expect(shown()).toEqual([0.5, '\nSale', '\nSale'])

  for (const typed of ['Sale 50%', 'Sale 50%\n', 'Sale 50%\nHôm nay']) await fill(field, typed)
  // Five presses are more than the three changes typed. The surplus must stop at the first text of
  // the field and not go on to the volume, which stays at 0.5.
  for (const key of ['z', 'z', 'z', 'z', 'z']) await press(key)
  expect(shown()).toEqual([0.5, '\nSale', '\nSale'])
  for (const key of ['y', 'y', 'y', 'y', 'y']) await press(key)
  expect(shown()).toEqual([0.5, 'Sale 50%\nHôm nay', 'Sale 50%\nHôm nay'])

  // Leaving the field ends its own steps. From here on all that was typed counts as one step of
  // the document, so the first Ctrl+Z takes back the whole text and the second the volume.
  await act(async () => {
    field.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
  })
  await press('z')
  expect(shown()).toEqual([0.5, '\nSale', '\nSale'])
  await press('z')
  expect(shown()).toEqual([1, '\nSale', '\nSale'])
})
