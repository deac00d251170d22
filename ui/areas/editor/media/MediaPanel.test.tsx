/*
 * Tests the media panel on a real work object, with the host's answers faked. Before each test a
 * project is started and the panel rendered, so the tests act through drops, typing and presses
 * and then look at the list and at the document. Each probed file is given a length of 12 seconds,
 * which is where the `00:12` in the expected texts comes from.
 */
import { act } from 'react'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { answers } from '../../../gallery/fakeHost'
import { sampleFilm } from '../../../gallery/sampleData'
import { OpenProjectContext } from '../../../project/activeProject'
import { isAllSaved } from '../../../project/backgroundSaves'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { press } from '../../../testing/press'
import { fill, render } from '../../../testing/render'
import { type EditorWork, editorWork } from '../work/editorWork'
import { MediaPanel } from './MediaPanel'

/**
 * Set anew before each test, for reaching the document and the actions without going through the
 * panel.
 */
let work: EditorWork
beforeEach(async () => {
  answers.probe_media = ({ filePath }) => sampleFilm(filePath, 12)
  answers['editor:note_imports'] = () => undefined
  answers['editor:keep_media'] = ({ path }) => path
  // Waits for pending saves before a project with the same directory is started, so they can't run
  // into this test.
  await isAllSaved() // by the test before
  const project = { id: 'p1', dir: '/shop' }
  const own = await startWork([editorWork], project)
  // `keepWorking` is called right here; what it returns is run when the test has finished.
  onTestFinished(keepWorking(own, () => {}))
  work = workIn('/shop', editorWork) as EditorWork
  await render(
    <OpenProjectContext value={project}>
      <MediaPanel />
    </OpenProjectContext>,
  )
})

/**
 * The whole text of each item: duration, name and, where the file is used, the number of clips.
 */
const shown = () => [...document.querySelectorAll('li')].map((item) => item.textContent)

test('files are dropped, found by their names, and put on the timeline', async () => {
  // Only two of the three names are expected in the list, as a PDF isn't a file that the library
  // takes.
  const dataTransfer = {
    types: ['Files'],
    files: ['my_clip.mp4', 'notes.pdf', 'song.mp3'].map((name) => new File([], name)),
  }
  // A plain event with the files attached to it. It has to bubble, because React listens at the
  // root and not at the section.
  const drop = Object.assign(new Event('drop', { bubbles: true }), { dataTransfer })
  await act(async () => void document.querySelector('section')?.dispatchEvent(drop))
  await expect.poll(shown).toEqual(['00:12my_clip.mp4', '00:12song.mp3'])

  // The space and the capitals check that a search is trimmed and ignores case.
  await fill(document.querySelector('input') as HTMLInputElement, ' CLIP')
  expect(shown()).toEqual(['00:12my_clip.mp4'])
  await press('00:12my_clip.mp4')
  expect(work.document.get().clips).toMatchObject([{ startSec: 0, durationSec: 12 }])
})

test('whoever removes a file that is used is told so, and can take it back', async () => {
  await act(() => work.actions.importFiles(['/shop/film.mp4']))
  // Pressed twice to make two clips of one file, which is the number that the question must name.
  await press('00:12film.mp4')
  await press('00:12film.mp4')
  await press('Xoá: film.mp4')
  const question = () => document.querySelector('[role=alertdialog]')?.textContent
  await expect.poll(question).toContain('“film.mp4” đang nằm ở 2 chỗ')
  await press('Xoá')
  // Confirming must take away the file together with both of its clips.
  expect([shown(), work.document.get().clips]).toEqual([[], []])
  await act(async () => work.actions.undo())
  // The 2 at the end is the badge: a single undo has brought back the file and both clips.
  expect(shown()).toEqual(['00:12film.mp42'])
})
