/*
 * Sends hand-made drag events to a real drop zone and checks what reaches its callback, its
 * overlay and the toasts. The helper dispatches at the button inside the zone, so each event
 * bubbles up to the zone's handlers as it would from a child. The callback's mock is shared by the
 * tests, so those that depend on its calls clear it first, except the one that runs first.
 */
import { act, useReducer } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '../../testing/render'
import { Toaster } from '../overlays/Toaster'
import { FileDropZone } from './FileDropZone'

// An empty path stands for a file that isn't on the disk: its extension is accepted, yet it ends
// up among the unusable ones.
vi.stubGlobal('api', {
  getPathForFile: ({ name }: File) => (name === 'from a page.mp4' ? '' : `/clips/${name}`),
})
const onFiles = vi.fn()

/** A click disables it. */
function Zone() {
  const [disabled, disable] = useReducer(() => true, false)
  return (
    <FileDropZone takes="video" extensions={['mp4', 'mov']} disabled={disabled} onFiles={onFiles}>
      <button type="button" onClick={disable} />
    </FileDropZone>
  )
}

/**
 * The button has no text, so while no toast is shown, text in the body comes from the overlay.
 */
const overlay = () => document.body.textContent !== ''

/** Returns whether the zone takes what is dragged. */
function drag(type: string, names: string[] = [], types = ['Files']) {
  // Unless the event is cancelable, preventDefault has no effect and defaultPrevented stays false.
  const event = new Event(type, { bubbles: true, cancelable: true })
  const files = names.map((name) => new File([], name))
  Object.assign(event, { dataTransfer: { types, files } })
  act(() => {
    document.querySelector('button')?.dispatchEvent(event)
  })
  return event.defaultPrevented
}

test('a drop gives the paths of the accepted files, in their order', async () => {
  await render(<Zone />)
  expect(drag('dragenter')).toBe(true)
  expect(overlay()).toBe(true)
  drag('drop', ['CLIP.MP4', 'b.final.mov'])
  expect(onFiles.mock.calls).toEqual([[['/clips/CLIP.MP4', '/clips/b.final.mov']]])
  expect(overlay()).toBe(false)
})

// Three names are listed and the rest counted, so five files give "2 file khác". A bare "mp4" has
// no extension and is refused.
test.each([
  ['a file', ['notes.txt', 'a.mp4'], '1 file không dùng đượcnotes.txtBạn có thể thêm video'],
  ['what has no path', ['from a page.mp4'], '1 file không dùng đượcfrom a page.mp4Bạn'],
  [
    'many',
    ['a.txt', 'b', 'mp4', 'c.mp3', 'd.ts'],
    '5 file không dùng đượca.txtbmp4và 2 file khácBạn',
  ],
  ['an empty folder', [], 'Không có file nào trong những gì bạn vừa thảBạn'],
])('the user is told of %s that is of no use here', async (_, names, told) => {
  onFiles.mockClear()
  await render(<Toaster />)
  await render(<Zone />)
  drag('drop', names)
  await expect
    .poll(() => document.querySelector('[data-sonner-toast]')?.textContent)
    .toContain(told)
  expect(onFiles.mock.calls).toEqual(names.includes('a.mp4') ? [[['/clips/a.mp4']]] : [])
})

test('the overlay stays while the pointer moves over children', async () => {
  await render(<Zone />)
  // Two enters count 2, the first leave makes it 1 and the second 0, which hides the overlay.
  drag('dragenter')
  drag('dragenter')
  drag('dragleave')
  expect(overlay()).toBe(true)
  drag('dragleave')
  expect(overlay()).toBe(false)
})

test('a zone that is disabled during a drag takes nothing and clears its overlay', async () => {
  onFiles.mockClear()
  await render(<Zone />)
  drag('dragenter')
  act(() => document.querySelector('button')?.click())
  expect(drag('dragover')).toBe(false)
  drag('drop', ['a.mp4'])
  expect(overlay()).toBe(false)
  expect(onFiles).not.toHaveBeenCalled()
})

test('dragged text is left alone', async () => {
  await render(<Zone />)
  expect(drag('dragenter', [], ['text/plain'])).toBe(false)
  expect(overlay()).toBe(false)
})
