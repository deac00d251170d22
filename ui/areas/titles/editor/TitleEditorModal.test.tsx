/*
 * Drives the title editor as a user would, by pressing buttons and filling fields, and then reads
 * the project's work to see what was stored. `edit` has to run before the steps of a test: it
 * gives the fake host its video files and a draft, starts the work, and then renders the modal,
 * which reads that work. Where a test needs a signed-in user, `signIn` and the prepared answer
 * come before `edit`. Afterwards `said` reads the texts of the videos, while `workIn(DIR,
 * titleWork)` gives the shared design and the actions.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { answers, hostState } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { question } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { fill, render } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import { resetTitleHost, titleAnswers } from '../gallery/fakeTitleHost'
import { titleWork } from '../work/titleWork'
import { TitleEditorModal } from './TitleEditorModal'

await i18n.changeLanguage('en')
const DIR = '/shop'

const open = vi.fn()

/** Edits one of these videos, which have these titles. */
async function edit(titles: Record<string, string>, first = 'a') {
  const videos = Object.entries(titles).map(([id, title]) => {
    const path = `/clips/${id}.mp4`
    hostState.files.set(path, { url: path, size: 1 })
    // An empty title stays an empty string instead of becoming `{"title":""}`, so such a video
    // starts with no texts, and `contentEdited` is false for it.
    const content = { texts: title && JSON.stringify({ title }) }
    return { id, path, content, contentEdited: title !== '' }
  })
  resetTitleHost({ drafts: { title: JSON.stringify({ version: 1, videos }) } })
  keepWorking(await startWork([titleWork], { id: 'p1', dir: DIR }), () => {})
  await render(
    <QueryClientProvider client={new QueryClient()}>
      <TitleEditorModal activePath={`/clips/${first}.mp4`} onActivePathChange={open} />
    </QueryClientProvider>,
  )
}

const said = () =>
  workIn(DIR, titleWork)
    ?.state.get()
    .videos.map(({ content }) => content.texts)
const field = () => document.querySelector('#title-text-title') as HTMLTextAreaElement

beforeEach(() => {
  // The mock is shared by the tests of this file; calls left from an earlier one would break the
  // comparison with the exact list of calls.
  open.mockClear()
  Object.assign(answers, titleAnswers)
})

test('a text is that of one video, until the user wants it in all', async () => {
  await edit({ a: '', b: '', c: 'Tết' })
  await fill(field(), 'Giá sốc')
  const [sale, other] = ['{"title":"Giá sốc"}', '{"title":"Tết"}']
  expect(said()).toEqual([sale, '', other])
  await press('Apply text to all 3 videos')
  // The question counts only c: a is where the text comes from, and b has none to lose. Until it
  // is answered, the texts must stay as they were.
  expect(question()).toContain('1 video has a text of its own')
  expect(said()).toEqual([sale, '', other])
  await press('Replace')
  expect(said()).toEqual([sale, sale, sale])
})

test.each([
  ['the next video', 'a', {}, '/clips/b.mp4'],
  ['the one before', 'b', { shiftKey: true }, '/clips/a.mp4'],
  ['the end, after the last', 'b', {}, null],
  ['nowhere from the first', 'a', { shiftKey: true }, undefined],
])('the keyboard leads from a text to %s, and types nothing', async (_, from, keys, path) => {
  await edit({ a: 'Tết', b: '' }, from)
  // With two videos, b is the last, so its button ends the editing, while the one of a leads on.
  expect(document.body.textContent).toContain(from === 'b' ? 'Done' : 'Next video')
  // `keys` is spread last and adds Shift to Ctrl+Enter for the way back. Without `cancelable`,
  // `defaultPrevented` would stay false whatever the handler does.
  const enter = { key: 'Enter', ctrlKey: true, bubbles: true, cancelable: true, ...keys }
  const event = new KeyboardEvent('keydown', enter)
  await act(async () => field().dispatchEvent(event))
  expect(event.defaultPrevented).toBe(true)
  // `null` and `undefined` differ here: `null` expects one call that closes the editor,
  // `undefined` expects no call at all, as nothing lies before the first video.
  expect(open.mock.calls).toEqual(path === undefined ? [] : [[path]])
})

test('whoever adds a text writes it at once', async () => {
  await edit({ a: 'Tết' })
  await press('Add text')
  expect(document.activeElement).toMatchObject({ value: '', placeholder: 'Your title' })
  // The new field must have the focus, not the one that was there before; the text is then typed
  // into whatever is focused.
  expect(document.activeElement).not.toBe(field())
  await fill(document.activeElement as HTMLTextAreaElement, 'Sale 50 off')
  expect(said()).toEqual([expect.stringContaining('"Sale 50 off"')])
})

test('a design can be saved as soon as it is the user’s own', async () => {
  await signIn()
  await edit({ a: '' })
  await press('Settings')
  // A function, because the button comes and goes with the text: absent at first, there with "Giá
  // sốc", absent again once the field is emptied.
  const canSave = () => document.body.textContent.includes('Save as template')
  expect(canSave()).toBe(false)
  await fill(field(), 'Giá sốc')
  expect(canSave()).toBe(true)
  await fill(field(), '')
  expect(canSave()).toBe(false)
})

test('a step back also takes back which design is chosen', async () => {
  const { answerNext } = await signIn()
  const design = { templateId: 'freeform', config: '{"layers":[]}' }
  const saved = { id: '1', name: 'Son', mine: true, ...design }
  answerNext('/server/title-templates', () => Response.json({ templates: [saved] }))
  await edit({ a: '' })
  const chosen = () => document.querySelector('[aria-pressed=true]')?.textContent
  await press('Saved')
  await press('Son')
  // Polled, since the choice need not show as soon as the press has ended; the step back is taken
  // only after it does.
  await expect.poll(chosen).toBe('Son')
  await press('Undo')
  expect(chosen()).toContain('Design your own')
})

test('a changed design stays in its project when the service no longer has it', async () => {
  const { answerNext } = await signIn()
  const design = { templateId: 'freeform', config: '{"layers":[]}' }
  const saved = { id: '1', name: 'Son', mine: true, ...design }
  answerNext('/server/title-templates', () => Response.json({ templates: [saved] }))
  await edit({ a: '' })
  await press('Saved')
  await press('Son')
  await press('Add shape')
  // Leaves the changed design for an empty freeform one, so that finding the box again below shows
  // that the project kept it.
  await act(async () => workIn(DIR, titleWork)?.actions.handleTile('freeform'))
  await press('Templates')
  await press('Saved')
  // The name and the note beside it are joined without a space, as they are in the text of the
  // button. The saved design has no layers, so the box can only come from the change made here.
  await press('SonIn this project')
  expect(workIn(DIR, titleWork)?.state.get().sharedConfig).toMatchObject({
    layers: [{ kind: 'box' }],
  })
})

test('a time counts once it is complete, and the label of the news can be cleared', async () => {
  await edit({ a: '' })
  await act(async () => workIn(DIR, titleWork)?.actions.handleTile('news'))
  const label = document.querySelector('#title-text-news-label') as HTMLTextAreaElement
  expect(label.value).toBe('TIN NÓNG')
  await fill(label, '')
  expect(label.value).toBe('')

  await press('Settings')
  await press('Whole title')
  const shared = () => workIn(DIR, titleWork)?.state.get().sharedConfig
  const before = shared()
  const seconds = document.querySelector('[aria-label="Shows for (seconds)"]') as HTMLInputElement
  await act(async () => seconds.focus())
  await fill(seconds, '1')
  // `toBe` compares identity: a half-typed 1 must not even produce an equal copy of the design.
  // The 12 counts after the field is left.
  expect(shared()).toBe(before)
  await fill(seconds, '12')
  await act(async () => seconds.blur())
  expect(shared()).toMatchObject({ holdSec: 12 })

  // No blur is sent by hand this time; the 20 must survive although the field disappears with its
  // section.
  await fill(seconds, '20')
  await press('Templates') // takes the field away
  expect(shared()).toMatchObject({ holdSec: 20 })
})

test('a template that places its texts itself keeps its own settings', async () => {
  await edit({ a: '' })
  const work = workIn(DIR, titleWork)
  await act(async () => work?.actions.handleTemplate('tiktok-news'))
  await fill(document.querySelector('#title-text-headline') as HTMLTextAreaElement, 'Hàng về')
  await press('Settings')
  await press('Bottom')
  const seconds = document.querySelector('[aria-label="Shows for (seconds)"]') as HTMLInputElement
  await act(async () => seconds.focus())
  await fill(seconds, '8')
  await act(async () => seconds.blur())
  expect(work?.state.get()).toMatchObject({
    templateId: 'tiktok-news',
    selectedConfig: { headline: 'Hàng về', position: 'bottom', holdSec: 8 },
  })
  // Changing the position and the time must not turn the template into a freeform design, which
  // would have layers.
  expect(work?.state.get().sharedConfig).not.toHaveProperty('layers')
})
