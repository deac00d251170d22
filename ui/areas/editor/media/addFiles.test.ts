/*
 * Tests how files from other tools and imports reach a project's library, and how the library
 * follows what later happens to them on disk. The disk, the drafts and the probe are fakes:
 * beforeEach fills `answers` and hostState.files, and open() starts the editor on top of them. A
 * test then changes `secs` or the files and calls tellMade or tellDeleted. Those only start work
 * in the background, so the results are polled for.
 */
import { toast } from 'sonner'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { answers, hostState } from '../../../gallery/fakeHost'
import { sampleFilm } from '../../../gallery/sampleData'
import { isAllSaved, saveInBackground, unsavedText } from '../../../project/backgroundSaves'
import { tellDeleted, tellMade } from '../../../project/madeFiles'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { upsertVoiceJob } from '../../voice/work/voiceJobs'
import { addAssetClip } from '../document/assetClips'
import { libraryOf } from '../document/editorDocument'
import { activePanel, changeMediaView, mediaView } from '../work/editorView'
import { type EditorWork, editorWork } from '../work/editorWork'
import { addImports, addMadeFiles, arrivals } from './addFiles'

const PROJECT = { id: 'p1', dir: '/shop' }
const CLIP = '/shop/edited-videos/live/1.mp4'
const VOICE = '/shop/voices/voice_hello.wav'

/**
 * Outlives the editor within one test, so a project opened later finds what was saved before.
 */
const drafts = new Map<string, string>()
/**
 * The length that the probe gives from now on; a test sets it to 5 to see whether a file is
 * measured again.
 */
let secs: number
beforeEach(async () => {
  // Has to come before the clearing, or a late save would land in the emptied map.
  await isAllSaved() // by the test before
  drafts.clear()
  secs = 12
  answers['draft:load'] = ({ name }) => drafts.get(name) ?? null
  answers['draft:save'] = ({ name, text }) => void drafts.set(name, text)
  answers['editor:note_imports'] = () => undefined
  answers['editor:trash_other_media'] = () => undefined
  answers['editor:keep_media'] = ({ path }) => path
  answers.probe_media = ({ filePath }) => sampleFilm(filePath, secs)
  // The project folder needs an entry too: followTools looks for it first and does nothing where
  // it is gone.
  for (const path of ['/shop', CLIP, VOICE]) hostState.files.set(path, { url: '', size: 1 })
})

/**
 * After keepWorking, workIn finds the project as it does in the application. `names` reads the
 * document at each call, so it can be polled.
 */
async function open() {
  const own = await startWork([editorWork], PROJECT)
  const close = keepWorking(own, () => {})
  onTestFinished(close)
  const work = workIn('/shop', editorWork) as EditorWork
  const names = () => libraryOf(work.document.get()).map(({ name }) => name)
  return { ...work, names, close }
}

test('what other tools hand over is there once, and is seen; a voice is known by its words', async () => {
  const tell = vi.spyOn(toast, 'info').mockReturnValue('')
  // The line break in the text has to come out as a single space in the library's name.
  upsertVoiceJob('p1', {
    id: 'hello',
    kind: 'clone',
    text: 'Chào\ncả nhà',
    charCount: 11,
    status: 'completed',
    localPath: VOICE,
    createdAt: '',
    updatedAt: '',
  })
  const { names, document } = await open()
  // Another panel, a search that doesn't match and a closed group would each hide the new files,
  // so all three must be reset.
  activePanel.set('text')
  changeMediaView({ query: 'Áo', closed: ['audio'] })
  await addMadeFiles('/shop', [CLIP])
  // The clip is known by now but the voice is new, so one file is still added and no toast
  // appears.
  await addMadeFiles('/shop', [CLIP, VOICE])
  expect(names()).toEqual(['1.mp4', 'Chào cả nhà'])
  expect(activePanel.get()).toBe('media')
  expect(mediaView.get()).toMatchObject({ query: '', closed: [] })
  expect(tell).not.toHaveBeenCalled()

  // With nothing left to add, the toast comes, yet the file is still brought into sight: arrivals
  // are found by path among all known files, not just the added ones.
  await addMadeFiles('/shop', [VOICE])
  expect(names()).toHaveLength(2)
  expect(tell).toHaveBeenCalledOnce()
  expect(arrivals.get()).toEqual([document.get().assets[1]?.id])
})

test('a double click adds a file once', async () => {
  const { names } = await open()
  // Both calls have the same folder and paths, so `once` gives the second the promise of the
  // first.
  await Promise.all([addMadeFiles('/shop', [CLIP]), addMadeFiles('/shop', [CLIP])])
  expect(names()).toEqual(['1.mp4'])
})

test('the user is told at once when another tool changes or deletes what the video uses', async () => {
  const tell = vi.spyOn(toast, 'warning').mockReturnValue('')
  const { actions, document } = await open()
  await actions.importFiles([CLIP, VOICE])
  const [clip] = document.get().assets
  // Only the clip is used in the video. The voice is measured again as well, but the warnings name
  // just 1.mp4.
  actions.edit(addAssetClip, clip?.id ?? '')
  secs = 5
  tellMade([CLIP, VOICE])
  await expect
    .poll(() => document.get().assets.map(({ durationSec }) => durationSec))
    .toEqual([5, 5])
  expect(tell.mock.calls.map(([, options]) => options?.description)).toEqual(['1.mp4'])

  hostState.files.delete(CLIP)
  hostState.files.delete(VOICE)
  tellDeleted([CLIP, VOICE])
  await expect.poll(() => tell.mock.calls.length).toBe(2)
  expect(tell.mock.lastCall?.[1]?.description).toBe('1.mp4')
})

test('where the drive of the project is unplugged, nothing is told to be deleted', async () => {
  // A spy set on the same method earlier may still hold its calls, and this test expects none.
  const tell = vi.spyOn(toast, 'warning').mockClear().mockReturnValue('')
  const { actions, document } = await open()
  await actions.importFiles([CLIP])
  actions.edit(addAssetClip, document.get().assets[0]?.id ?? '')
  for (const path of ['/shop', CLIP]) hostState.files.delete(path)
  tellMade([]) // an export has failed
  await expect.poll(() => document.get().assets[0]?.fault).toBe('FILE_GONE')
  expect(tell).not.toHaveBeenCalled()
})

test('the video keeps what other tools make anew or delete, where the project has held on to it', async () => {
  const tell = vi.spyOn(toast, 'warning').mockClear().mockReturnValue('')
  const { actions, document } = await open()
  await actions.importFiles([CLIP, VOICE])
  // Both are put into the video, since followTools looks for a kept copy only of files that are
  // used.
  const kept = document.get().assets.map(({ id, filePath }) => {
    actions.edit(addAssetClip, id)
    return `/shop/editor/media/${id}/${filePath?.split('/').at(-1)}`
  })
  // The copies have size 1 like the originals, so they count as the same version until the clip
  // gets size 2 below.
  for (const path of kept) hostState.files.set(path, { url: '', size: 1 })
  const look = vi.spyOn(api.fs, 'stat')
  tellMade([CLIP]) // it was added while the tool was still making others
  await expect.poll(() => look.mock.calls.flat()).toContain(kept[0])
  // The copy has just been looked at; this lets the comparison end, so that a wrong switch to the
  // copy would show in the next line.
  await new Promise((resolve) => setTimeout(resolve))
  expect(document.get().assets[0]?.filePath).toBe(CLIP)

  secs = 5
  hostState.files.set(CLIP, { url: '', size: 2 })
  hostState.files.delete(VOICE)
  // A deleted file with a kept copy raises no warning, while one made anew does. That is why only
  // 1.mp4 is named, and why the lengths stay 12: a kept copy isn't measured again.
  tellDeleted([VOICE])
  tellMade([CLIP])
  const used = () => document.get().assets.map(({ filePath }) => filePath)
  await expect.poll(used).toEqual(kept)
  expect(document.get().assets.map(({ durationSec }) => durationSec)).toEqual([12, 12])
  expect(tell.mock.calls.map(([, options]) => options?.description)).toEqual(['1.mp4'])
})

test('files from Google Drive are there although the user has left the project', async () => {
  // No project is open here, so addImports starts the editor itself, adds the file and stops it
  // again.
  await addImports('/shop', ['/drive/song.mp3'])
  await isAllSaved()
  expect((await open()).names()).toEqual(['song.mp3'])
})

test.each([true, false])(
  'files from Google Drive are there once; with the project open from the start: %s',
  async (isOpen) => {
    // Holds the probe back until measure() is called, so that the import is still running when the
    // project opens or the save is tried again.
    let measure = () => {}
    const measured = new Promise<void>((resolve) => {
      measure = resolve
    })
    answers.probe_media = async ({ filePath }) => {
      await measured
      return sampleFilm(filePath, secs)
    }
    const add = () =>
      saveInBackground({
        projectDir: '/shop',
        name: 'editor files',
        text: '["/drive/song.mp3"]',
        store: (dir, text) => addImports(dir, JSON.parse(text)),
      })
    // Begun before the project opens, the import works on an editor of its own; it then finds
    // another one open and adds the file there too.
    if (!isOpen) add()
    const { names } = await open()
    if (isOpen) add()
    // Awaited only after measure(), because the import can't end before that.
    const saving = isOpen && isAllSaved() // tries again what isn't saved yet
    measure()
    await saving
    await expect.poll(() => unsavedText('/shop', 'editor files')).toBeNull()
    expect(names()).toEqual(['song.mp3'])
  },
)
