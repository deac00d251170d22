/*
 * Opens the picker for videos of other workflows in a sample app and works it by mouse and
 * keyboard. The tests check which paths reach `onAdd`, which list is shown first, and what an
 * empty or unreadable folder leads to. Files come from the fake host, which is set up again before
 * each test, and the helpers read the dialog from the document. `onAdd` is shared and not reset,
 * so the tests look at its last call only.
 */
import { createMemoryHistory, createRoute } from '@tanstack/react-router'
import { act, useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ProjectFile } from '../../../common/projects'
import { answers, hostState } from '../../gallery/fakeHost'
import { SampleApp } from '../../gallery/SampleApp'
import { projects } from '../../gallery/sampleData'
import { i18n } from '../../i18n/i18n'
import { baseName } from '../../kit/format'
import { press } from '../../testing/press'
import { fill, render } from '../../testing/render'
import type { OutputSource } from '../area'
import { GeneratedVideoPicker } from './GeneratedVideoPicker'
import type { VideoNote } from './GeneratedVideos'

// The tests find buttons and messages by their English text.
await i18n.changeLanguage('en')

/**
 * Listed out of the order that the picker shows. The last path only starts like the folder of
 * edited videos and must not turn up among them.
 */
const outputs = [
  '/p/edited-videos/a/elsewhere.mp4',
  '/p/edited-videos/a/posted.mp4',
  '/p/edited-videos/a/1.mp4',
  '/p/edited-videos/b/other-draft.mp4',
  '/p/edited-videos/b/2.mp4',
  '/p/edited-videos/b/3.mp4',
  '/p/videos/video_1.mp4',
  '/p/edited-videos-old/3.mp4',
].map(
  (path): ProjectFile => ({
    name: baseName(path),
    path,
    file_type: 'video',
    size: 1,
    modified_at: 0,
  }),
)
/**
 * `takenBy` says what it takes to choose a video with a note: with null it gets no checkbox,
 * "press" needs a press of its own, and "range" also lets a range include it. Adding or selecting
 * all leaves out all three.
 */
const NOTES: Record<string, VideoNote> = {
  'elsewhere.mp4': { text: 'Other account', takenBy: null },
  'posted.mp4': { text: 'Posted', takenBy: 'press' },
  'other-draft.mp4': { text: 'Moves over', takenBy: 'range' },
}
beforeEach(() => {
  // The folder has to exist on the fake host, or the picker reports that it could not be read.
  hostState.files.set('/p', { url: '', size: 0 })
  answers.list_project_files = () => ({ inputs: [], outputs })
})

const onAdd = vi.fn()
/**
 * Stays mounted while the dialog is closed and passes what was added back to it, so a test can
 * open the same picker again.
 */
function Picker({ sources }: { sources: OutputSource[] }) {
  const [open, setOpen] = useState(true)
  const [added, setAdded] = useState<string[]>([])
  const add = (paths: string[]) => {
    onAdd(paths)
    setAdded(paths)
  }
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Open again
      </button>
      <GeneratedVideoPicker
        sources={sources}
        open={open}
        projectDir="/p"
        addedPaths={added}
        noteOf={({ name }) => NOTES[name]}
        onAdd={add}
        onOpenChange={setOpen}
      />
    </>
  )
}

async function open(sources: OutputSource[], otherTools: string[] = []) {
  const history = createMemoryHistory({ initialEntries: ['/projects/p1/pool'] })
  await render(
    <SampleApp
      history={history}
      user={null}
      projects={projects}
      screens={(frame) =>
        ['pool', ...otherTools].map((tool) =>
          createRoute({
            getParentRoute: () => frame,
            path: `/projects/$projectId/${tool}`,
            // The pages of other tools stay empty; their routes just have to exist for the picker
            // to lead there.
            component: () => tool === 'pool' && <Picker sources={sources} />,
          }),
        )
      }
    />,
  )
  return history
}

const dialog = () => document.querySelector('[data-slot=dialog-popup]')
const names = () =>
  [...(dialog()?.querySelectorAll('li [title]') ?? [])].map((name) => name.textContent)

const boxes = () => [...(dialog()?.querySelectorAll('[role=checkbox]') ?? [])]
async function send(target: EventTarget | null | undefined, event: Event) {
  await act(async () => target?.dispatchEvent(event))
}
/** On the field behind the box, where a press on the row arrives. */
const click = (index: number, shiftKey = false) =>
  send(
    boxes()[index]?.nextElementSibling,
    new MouseEvent('click', { shiftKey, bubbles: true, cancelable: true }),
  )
const type = (index: number, key: KeyboardEventInit) =>
  send(boxes()[index], new KeyboardEvent('keydown', { ...key, bubbles: true, cancelable: true }))

// Steps count checkboxes, not rows: 0 to 4 are 1, 2, 3, posted and other-draft. The range from 2
// to 4 therefore passes over posted, and pressing 1 twice takes video 2 back out.
test.each<[string, (() => Promise<void>)[], string, string[]]>([
  ['all but those with a note', [], 'Add all 3 videos', ['1', '2', '3']],
  [
    'those that are pressed',
    [() => click(0), () => click(1), () => click(3), () => click(1)],
    'Add 2 videos',
    ['1', 'posted'],
  ],
  [
    'a range, without what has to be pressed itself',
    [() => click(2), () => click(4, true)],
    'Add 2 videos',
    ['3', 'other-draft'],
  ],
  [
    'all by the keyboard, but one',
    [() => type(0, { key: 'a', ctrlKey: true }), () => click(1)],
    'Add 2 videos',
    ['1', '3'],
  ],
  [
    'what the arrows pass',
    [() => type(0, { key: 'ArrowDown', shiftKey: true })],
    'Add 2 videos',
    ['1', '2'],
  ],
])('adds %s', async (_, steps, button, added) => {
  await open(['edited', 'batch'])
  // Videos without a note come first, and the one that can't be chosen comes last.
  const listed = ['1', '2', '3', 'posted', 'other-draft', 'elsewhere']
  await expect.poll(names).toEqual(listed.map((name) => `${name}.mp4`))
  for (const step of steps) await step()
  await press(button)
  expect(onAdd.mock.lastCall?.[0].map(baseName)).toEqual(added.map((name) => `${name}.mp4`))
  await expect.poll(dialog).toBeNull()
})

test('what was chosen stays so in another list', async () => {
  await open(['edited', 'batch'])
  await expect.poll(boxes).toHaveLength(5)
  // The search ignores case. It also changes what the index below means: box 0 is now the draft.
  await fill(dialog()?.querySelector('input[type=search]') as HTMLInputElement, 'DRAFT')
  expect(names()).toEqual(['other-draft.mp4'])
  await click(0)
  // The search text stays when the list changes, so nothing matches here, yet the button still
  // counts the video chosen in the other list.
  await press('Batch videos')
  expect(dialog()?.textContent).toContain('No file matches')
  await press('Add 1 video')
  expect(onAdd.mock.lastCall).toEqual([['/p/edited-videos/b/other-draft.mp4']])
})

test('opens where something was made last, and leads nobody away from where they are', async () => {
  const made = [...outputs]
  const make = (path: string) => {
    // The list grows with each call, so every new file is later than those before it: 8, then 9,
    // while the samples have 0.
    const times = { size: 1, modified_at: made.length }
    made.unshift({ name: baseName(path), path: `/p/${path}`, file_type: 'video', ...times })
  }
  answers.list_project_files = () => ({ inputs: [], outputs: [...made] })
  // Titles are the last of the three sources below, but have the newest file, so their list is the
  // one that opens.
  make('title-card/1.mp4')
  await open(['batch', 'edited', 'titled'])
  await expect.poll(names).toEqual(['1.mp4'])

  make('title-card/2.mp4')
  // Now the newest file is a batch video, but the open dialog stays with the titles and only
  // refreshes them.
  make('videos/video_2.mp4')
  await send(window, new Event('visibilitychange')) // reads the list again
  await expect.poll(names).toEqual(['2.mp4', '1.mp4'])

  await press('Close')
  await expect.poll(dialog).toBeNull()
  make('videos/video_3.mp4')
  await press('Open again')
  await expect.poll(names).toEqual(['video_3.mp4', 'video_2.mp4', 'video_1.mp4'])

  await press('Close')
  await expect.poll(dialog).toBeNull()
  // Holds the answer back until the test calls `list`, so that a tab can be pressed while the
  // files are still being read.
  let list = () => {}
  answers.list_project_files = () =>
    new Promise((resolve) => {
      list = () => resolve({ inputs: [], outputs: made })
    })
  await press('Open again')
  await press('With titles')
  // The newest file would lead to the batch videos, but the tab that was pressed in the meantime
  // stays.
  await act(async () => list())
  expect(names()).toEqual(['2.mp4', '1.mp4'])
  await press('Add all 2 videos')
  // Shown with the newest first, but added with the oldest first.
  expect(onAdd.mock.lastCall?.[0].map(baseName)).toEqual(['1.mp4', '2.mp4'])
})

test('leads to the tool that would make videos, if there is one', async () => {
  const history = await open(['titled', 'edited'], ['title-workflow'])
  // No sample file has titles, so this list is empty and offers the way to its tool.
  await press('With titles')
  await expect.poll(() => dialog()?.textContent).toContain('No videos with titles yet.')
  await press('Open Title video workflow')
  expect(history.location.pathname).toBe('/projects/p1/title-workflow')
  await expect.poll(dialog).toBeNull()
})

test('a folder out of reach is not taken for an empty one', async () => {
  // The host answers with an empty list before and after the retry; only the missing folder tells
  // the two cases apart.
  hostState.files.clear()
  answers.list_project_files = () => ({ inputs: [], outputs: [] })
  await open(['edited'])
  await expect.poll(() => dialog()?.textContent).toContain('could not be read')
  hostState.files.set('/p', { url: '', size: 0 })
  await press('Try again')
  await expect.poll(() => dialog()?.textContent).toContain('No edited videos yet.')
  // This app has no route for the tool that edits videos, so the empty list has no button to it.
  expect(dialog()?.querySelector('button svg.lucide-square-scissors')).toBeNull()
})
