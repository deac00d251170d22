/*
 * Runs the finder for lost files against a fake host whose folder `D:\new` holds the files in
 * `SECS`. `open` builds a document in which each asset is lost, and its `show` answers the file
 * dialog and has the film looked for there. Each test then compares the document, what the host
 * was told of and the messages shown with what was there before.
 */
import { createAtom } from '@xstate/store-react'
import { type ExternalToast, toast } from 'sonner'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { answers, hostState } from '../../../gallery/fakeHost'
import { sampleFilm } from '../../../gallery/sampleData'
import type { EditorAsset } from '../document/editorDocument'
import { SAMPLE_ASSETS, sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { makeDocumentSteps } from './documentSteps'
import { fileFinder } from './lostFiles'

/** The files of the new folder, with how many seconds each has. */
const SECS: Record<string, number> = {
  'Film (1).mp4': 3600,
  'song.mp3': 180,
  'same name.mp3': 7,
  'voice_1.wav': 180,
  'short.mp4': 8,
  'empty.mp4': 0,
}
const [film, song, photo] = SAMPLE_ASSETS as [EditorAsset, EditorAsset, EditorAsset]
const lost = (asset: EditorAsset, own?: Partial<EditorAsset>): EditorAsset => ({
  ...asset,
  fault: 'FILE_GONE',
  ...own,
})
/**
 * Its file name is also in the new folder, but that file has 7 seconds instead of 180, so it must
 * stay lost.
 */
const otherSong = lost(song, { id: 'other', filePath: '/clips/same name.mp3' })
/**
 * The name is what the voice says, so only the path tells that `voice_1.wav` is its file.
 */
const voice = lost(song, { id: 'voice', name: 'Chào cả nhà', filePath: '/shop/voices/voice_1.wav' })
/**
 * Uses seconds 6 to 11 of the film: 3600 seconds are plenty for it, the 8 of `short.mp4` are not.
 */
const clip = sampleClip('clip', 0, 5, { inSec: 6, outSec: 11 })
const noted = vi.fn()
const told = vi.fn<(title: unknown, more?: ExternalToast) => string>(() => '')

beforeEach(() => {
  hostState.files.clear()
  for (const name of Object.keys(SECS))
    hostState.files.set(`D:\\new\\${name}`, { url: '', size: 1 })
  answers['editor:note_imports'] = noted.mockClear()
  // The length goes by the name behind the last backslash.
  answers.probe_media = ({ filePath }) => ({
    ...sampleFilm(filePath, SECS[filePath.replace(/.*\\/, '')] ?? 0),
    width: 1080,
    height: 1920,
  })
  // One mock stands in for all three kinds of message, so its calls are counted from zero in each
  // test.
  told.mockClear()
  for (const kind of ['success', 'warning', 'error'] as const) {
    vi.spyOn(toast, kind).mockImplementation(told)
  }
})

function open() {
  const others = [lost(song), otherSong, voice, lost(photo)]
  const document = createAtom(sampleDocument([clip], { assets: [lost(film), ...others] }))
  const steps = makeDocumentSteps(document)
  const find = fileFinder('/shop', document, steps.edit)
  return {
    ...steps,
    document,
    async show(name: string) {
      const pick = vi.spyOn(api.dialog, 'open').mockResolvedValue(`D:\\new\\${name}`)
      onTestFinished(() => pick.mockRestore())
      await find('film')
    },
  }
}

test('a file is used from where the user shows it, with others that are the same as before', async () => {
  const { document, canUndo, show } = open()
  await show('Film (1).mp4')
  const { assets, clips } = document.get()
  expect(assets).toEqual([
    { ...film, fault: undefined, name: 'Film (1).mp4', filePath: 'D:\\new\\Film (1).mp4' },
    { ...song, fault: undefined, filePath: 'D:\\new\\song.mp3' },
    otherSong,
    { ...voice, fault: undefined, filePath: 'D:\\new\\voice_1.wav' },
    lost(photo),
  ])
  // The clip ends at second 11 of 3600, so nothing is cut, and a new place alone gives nothing to
  // undo.
  expect([clips, canUndo.get()]).toEqual([[clip], false])
  expect(noted.mock.calls[0]?.[0]).toMatchObject([
    { assetId: 'film' },
    { assetId: 'song' },
    { assetId: 'voice' },
  ])
})

// The song is turned away by its extension before it is measured, the empty film only because
// measuring it gives a fault. Either way there is one message.
test.each(['song.mp3', 'empty.mp4'])('%s takes no place of a film', async (name) => {
  const { document, show } = open()
  const before = document.get()
  await show(name)
  expect(document.get()).toBe(before)
  expect(told).toHaveBeenCalledOnce()
})

test('a shorter film cuts clips only when the user wants that, as a step back', async () => {
  const { document, show, undo } = open()
  const before = document.get()
  await show('short.mp4')
  expect(document.get()).toBe(before)
  const { action } = told.mock.lastCall?.[1] ?? {}
  if (action && typeof action === 'object' && 'onClick' in action) action.onClick({} as never)
  // The click starts its work in the background, so the result is polled for. From second 6 to the
  // file's end at 8, 2 seconds are left.
  await expect.poll(() => document.get().clips).toMatchObject([{ durationSec: 2, outSec: 8 }])
  undo()
  expect(document.get().clips).toEqual([clip])
})
