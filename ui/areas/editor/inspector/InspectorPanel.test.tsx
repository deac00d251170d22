import { act } from 'react'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import '../../../gallery/fakeHost'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { render } from '../../../testing/render'
import { type EditorDocument, select } from '../document/editorDocument'
import { DEFAULT_TEXT_SPEC, makeOverlayClip } from '../document/overlays'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { type EditorWork, editorWork } from '../work/editorWork'
import { InspectorPanel } from './InspectorPanel'

const text = makeOverlayClip({
  trackId: 'v1',
  startSec: 30,
  durationSec: 4,
  text: { ...DEFAULT_TEXT_SPEC, content: '\nSale' },
})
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
  onTestFinished(keepWorking(own, () => {}))
  work = workIn('/shop', editorWork) as EditorWork
  const { tracks, clips, assets } = sampleDocument(CLIPS)
  work.actions.edit((document: EditorDocument) => ({ ...document, tracks, clips, assets }))
  await render(<InspectorPanel />)
})

const choose = (...ids: string[]) => act(async () => work.actions.edit(select, ids))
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
  await choose('film', id)
  expect(titles()).toEqual(sections)
})

test('a key that is held down on a slider is one step back, and so is the next one', async () => {
  await choose('film')
  const slider = document.querySelector('input[aria-label="Nhanh / chậm"]')
  const tell = (type: string) =>
    act(async () => {
      slider?.dispatchEvent(new KeyboardEvent(type, { key: 'ArrowRight', bubbles: true }))
    })
  const times = () => {
    const [{ speed, durationSec } = sampleClip('', 0, 0)] = work.document.get().clips
    return [speed, durationSec]
  }
  for (const type of ['keydown', 'keydown', 'keydown', 'keydown', 'keydown', 'keyup']) {
    await tell(type)
  }
  expect(times()).toEqual([1.25, 6.4])
  await tell('keydown')
  await tell('keyup')
  expect(times()[0]).toBe(1.3)
  work.actions.undo()
  expect(times()).toEqual([1.25, 6.4])
  work.actions.undo()
  expect(times()).toEqual([1, 8])
})

test('what is typed before the user leaves the field is one step back', async () => {
  await choose(text.id)
  const field = document.querySelector('textarea') as HTMLTextAreaElement
  const content = () => work.document.get().clips.at(-1)?.text?.content
  for (const typed of ['S', 'Sa', 'Sale!']) {
    await act(async () => {
      Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')?.set?.call(
        field,
        typed,
      )
      field.dispatchEvent(new Event('input', { bubbles: true }))
    })
  }
  await act(async () => {
    field.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
  })
  expect(content()).toBe('Sale!')
  work.actions.undo()
  expect(content()).toBe('\nSale')
})
