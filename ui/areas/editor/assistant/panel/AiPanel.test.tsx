/*
 * Drives the assistant's panel as a user would, by typing, pressing and switching panels, and
 * checks the chat, the news mark, the written copy and the first layout of a video. Each test gets
 * freshly started work for one project, and the panels find it through the project in their
 * context. The tests act on the screen and on the state of that work alike, so show() has to come
 * before anything that needs the text field. Most sending is asynchronous, hence the polling.
 */
import { act } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { answers } from '../../../../gallery/fakeHost'
import { i18n } from '../../../../i18n/i18n'
import { OpenProjectContext } from '../../../../project/activeProject'
import { keepWorking, startWork, workIn } from '../../../../project/work'
import { measureLetters } from '../../../../testing/drawnLetters'
import { press } from '../../../../testing/press'
import { fill, render } from '../../../../testing/render'
import type { EditorAsset, EditorDocument } from '../../document/editorDocument'
import { SAMPLE_ASSETS, sampleClip, sampleDocument } from '../../gallery/sampleDocument'
import { LeftPanels } from '../../panels/LeftPanels'
import { activePanel } from '../../work/editorView'
import { type EditorWork, editorWork } from '../../work/editorWork'
import { layOutLibrary } from '../work/layOutLibrary'

const PROJECT = { id: 'p1', dir: '/shop' }

let work: EditorWork
beforeEach(async () => {
  // With no words known, nothing is transcribed, so requests don't wait for listening.
  answers['stt:knows_words'] = () => false
  answers['editor:trash_other_media'] = () => undefined
  answers['editor:keep_media'] = ({ path }) => path
  const own = await startWork([editorWork], PROJECT)
  // keepWorking is called right away, and what it returns runs when the test is over.
  onTestFinished(keepWorking(own, () => {}))
  work = workIn('/shop', editorWork) as EditorWork
  activePanel.set('ai')
})

/** A video with these clips. */
async function show(clips = [sampleClip('film', 0, 10)]) {
  const { tracks, assets: all } = sampleDocument(clips)
  // The film in the library lasts 60 seconds here, whatever its clips play. The test of the first
  // layout relies on that length.
  const assets = all.map((asset) => (asset.id === 'film' ? { ...asset, durationSec: 60 } : asset))
  work.actions.edit((document: EditorDocument) => ({ ...document, tracks, clips, assets }))
  await render(
    <OpenProjectContext value={PROJECT}>
      <LeftPanels />
    </OpenProjectContext>,
  )
}

const field = () => document.querySelector('textarea') as HTMLTextAreaElement
/**
 * Gives false for an entry without text, such as a report of applied commands.
 */
const said = () => work.assistant.chat.entries.get().map((entry) => 'text' in entry && entry.text)

test('Enter sends, but not while letters are composed or a line is broken', async () => {
  await show()
  await fill(field(), 'tắt tiếng video')
  const enter = (how: KeyboardEventInit) =>
    act(async () => {
      const event = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, ...how })
      field().dispatchEvent(event)
    })
  // Browsers report key code 229 for keys that an input method is handling, so it has to count as
  // composing even where isComposing is not set.
  for (const how of [{ isComposing: true }, { keyCode: 229 }, { shiftKey: true }]) await enter(how)
  expect(said()).toEqual([])
  await enter({})
  expect(said()[0]).toBe('tắt tiếng video') // the answer may be there already
  // Waits for the answer, so that no work of this test runs on into the next.
  await expect.poll(work.assistant.chat.phase.get).toBe('idle')
})

test('a request that comes back makes way for what is typed next', async () => {
  await show()
  await fill(field(), 'làm video xịn hơn')
  await press('Gửi')
  // What is selected is replaced by the next letter typed, so the old request is at hand but not
  // in the way.
  const selected = () => field().value.slice(field().selectionStart, field().selectionEnd)
  await expect.poll(selected).toBe('làm video xịn hơn')
})

test('what is typed while the assistant is busy stays, also after Enter', async () => {
  // This never settles, so the assistant stays busy for the whole test.
  answers['stt:knows_words'] = () => new Promise(() => {})
  await show()
  await fill(field(), 'tắt tiếng video')
  await press('Gửi')
  await fill(field(), 'làm màu ấm hơn')
  // Watched only from here on, so that calls made while filling the field don't count.
  const select = vi.spyOn(field(), 'setSelectionRange')
  await act(async () => {
    field().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await new Promise((resolve) => setTimeout(resolve)) // by then it would be selected
  })
  expect(select).not.toHaveBeenCalled()
  expect(work.assistant.chat.message.get()).toBe('làm màu ấm hơn')
})

test('what came of it while another panel was open is marked until the user looks', async () => {
  await show()
  const news = () => document.querySelector('nav + [role=status]')?.textContent
  await fill(field(), 'tắt tiếng video')
  // Leaves the assistant's panel before anything is sent. The message lives in the work and not in
  // the field, so it can still be sent from there.
  await press('Chữ')
  await act(work.assistant.chat.send)
  expect(news()).toContain('có kết quả mới')
  // The name of the button includes the news, so finding it by this name also checks the mark on
  // it.
  await press('Tạo bằng AI (có kết quả mới)')
  await expect.poll(work.assistant.hasNews.get).toBe(false)
  await expect.poll(news).toBe('')
})

test('what was written comes into sight once, with all that can be done with it', async () => {
  measureLetters()
  // Holds the text of each element that was scrolled to, as it was at that moment.
  const seen: (string | null)[] = []
  vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(function (this: Element) {
    seen.push(this.textContent)
  })
  await show()
  const { copy } = work.assistant
  copy.kind.set('hook')
  await act(async () => copy.prompt.set('váy hoa'))
  await press('Tạo nội dung')
  // Exactly one entry is expected, and it must already have the hint on inserting a line.
  // Scrolling before that hint is drawn would leave a text without it in the list.
  await expect.poll(() => seen).toEqual([expect.stringContaining('Bấm một câu để chèn vào video')])
})

test('one press makes a first video of all that was imported, and one step back undoes it', async () => {
  await show([])
  await press('Đưa tất cả vào video (2)')
  const laid = () =>
    work.document
      .get()
      .clips.map(({ assetId, startSec, durationSec }) => [assetId, startSec, durationSec])
  // The film and the photo follow each other and end at 60 + 5 = 65. The song lies under both from
  // 0 and is cut to those 65 seconds.
  expect(laid()).toEqual([
    ['film', 0, 60],
    ['photo', 60, 5],
    ['song', 0, 65],
  ])
  // All clips have to come from a single edit, or one undo would leave some of them.
  await act(async () => work.actions.undo())
  expect(laid()).toEqual([])
})

test('a voice is laid whole, with the only song below it', () => {
  const photo = SAMPLE_ASSETS.filter(({ kind }) => kind === 'image')
  const songs = SAMPLE_ASSETS.filter(({ kind }) => kind === 'audio')
  // The copies keep the song's 180 seconds and differ by id and by a path in the folder of voices,
  // which is what makes them voices.
  const voices = songs.map((song) => ({ ...song, id: 'v', filePath: '/shop/voices/voice_1.wav' }))
  const lengths = (assets: EditorAsset[]) =>
    layOutLibrary(sampleDocument([], { assets })).clips.map(({ durationSec }) => durationSec)
  expect(lengths([...photo, ...voices])).toEqual([5, 180])
  // The voice keeps its 180 seconds although the photo takes only 5, while the song is cut to 5.
  expect(lengths([...photo, ...voices, ...songs])).toEqual([5, 5, 180])
  // With two songs there is no telling which is wanted, so neither is laid.
  expect(lengths([...photo, ...songs, ...songs])).toEqual([5])
  // A sound of 20 seconds keeps its length, though the photo is shorter.
  expect(lengths([...photo, ...songs.map((song) => ({ ...song, durationSec: 20 }))])).toEqual([
    5, 20,
  ])
})

test.each(['vi', 'en'])('without a language model it does what it offers: %s', async (language) => {
  // The language is shared by all tests, so it is set back even if this one fails.
  onTestFinished(() => void i18n.changeLanguage('vi'))
  await i18n.changeLanguage(language)
  await show()
  const offered = () => [...document.querySelectorAll('[data-slot=examples] button')]
  await expect.poll(offered).toHaveLength(5)
  // The buttons are gathered once before the loop, so the chat may change what it shows while
  // their texts are sent one after the other.
  for (const { textContent } of offered()) {
    work.assistant.chat.message.set(textContent)
    await act(work.assistant.chat.send)
  }
  // An example may change nothing in this video, but none may end in an error.
  expect(work.assistant.chat.entries.get().filter(({ role }) => role === 'error')).toEqual([])
})
