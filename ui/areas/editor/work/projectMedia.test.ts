/*
 * Tests the two background jobs that look after a project's files: copying outside files into it
 * and watching whether files are gone or back. The host's answers are faked per command, and its
 * files are entries in a map. Both jobs start as soon as they are set up, so answers have to be in
 * place before `open` or `watchMedia` is called. They work asynchronously on the document atom,
 * which is why results are polled for, and they are stopped when a test finishes.
 */
import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { answers, hostState } from '../../../gallery/fakeHost'
import { tellDeleted } from '../../../project/madeFiles'
import { removeAsset } from '../document/assetClips'
import type { EditorAsset } from '../document/editorDocument'
import { SAMPLE_ASSETS, sampleDocument } from '../gallery/sampleDocument'
import { changeAssets, copyOutsideMedia, watchMedia } from './projectMedia'

beforeEach(() => {
  vi.restoreAllMocks()
  // Keeps expected failures out of the output and lets a test check that nothing was logged.
  vi.spyOn(console, 'error').mockReturnValue()
  hostState.files.clear()
})

const paths = (assets: EditorAsset[]) => assets.map(({ filePath }) => filePath)

/**
 * The assets given here count as known to the copier, so a failure to copy them is only logged.
 * Those a test adds later count as new.
 */
function open(assets = SAMPLE_ASSETS) {
  const document = createAtom(sampleDocument([], { assets }))
  const copies = copyOutsideMedia('/shop', document)
  onTestFinished(copies.stop)
  return {
    document,
    ...copies,
    // Can't pass too early: `isCopying` is set before the copier first waits, thus before `open`
    // returns.
    atRest: () => expect.poll(() => copies.isCopying.get()).toBe(false),
  }
}

test('files are copied into the project one after the other', async () => {
  let running = 0
  let most = 0
  answers['editor:keep_media'] = async ({ assetId }) => {
    most = Math.max(most, ++running)
    // Gives way while the copy still counts as running, so a second one at the same time would
    // raise `most` to 2.
    await Promise.resolve()
    running--
    return `/shop/editor/media/${assetId}/file`
  }
  // Already lies within the project, though not in its media folder, so it is left where it is.
  const own = { ...(SAMPLE_ASSETS[0] as EditorAsset), id: 'own', filePath: '/shop/videos/1.mp4' }
  const { document, atRest } = open([...SAMPLE_ASSETS, own])
  await atRest()
  expect(paths(document.get().assets)).toEqual([
    ...['film', 'song', 'photo'].map((id) => `/shop/editor/media/${id}/file`),
    '/shop/videos/1.mp4',
  ])
  expect(most).toBe(1)
})

test('a file that can not be copied is tried once, and the user is told if it is new', async () => {
  const keep = vi.fn(async () => {
    throw Object.assign(new Error(), { name: 'FfmpegError', reason: 'DISK_FULL' })
  })
  answers['editor:keep_media'] = keep
  const tell = vi.spyOn(toast, 'warning').mockReturnValue('')
  const { document, atRest } = open(SAMPLE_ASSETS.slice(0, 1))
  await atRest()
  expect(tell).not.toHaveBeenCalled()
  // The song is new since the start, so its failure is told, while that of the film was not.
  document.set((all) => ({ ...all, assets: SAMPLE_ASSETS.slice(0, 2) }))
  // Any change of the document has the copier look for work again. Two calls in all, one for each
  // file, show that it skips what it has tried.
  document.set((all) => ({ ...all, clips: [] }))
  await atRest()
  expect(keep).toHaveBeenCalledTimes(2)
  expect(tell).toHaveBeenCalledOnce()
  expect(paths(document.get().assets)).toEqual(['/clips/film.mp4', '/clips/song.mp3'])
})

test('a file that the host does not copy is used where it lies, and nothing is said of it', async () => {
  // With null the asset keeps its path and still counts as tried, so it isn't asked about again.
  answers['editor:keep_media'] = () => null
  const tell = vi.spyOn(toast, 'warning').mockReturnValue('')
  const { document, atRest } = open()
  await atRest()
  expect(document.get().assets).toEqual(SAMPLE_ASSETS)
  expect(tell).not.toHaveBeenCalled()
  expect(console.error).not.toHaveBeenCalled()
})

test('files that are removed meanwhile are not copied any more', async () => {
  const keep = vi.fn(async ({ path }: { path: string }) => {
    // Runs during the copy of the film. The copier reads the document anew before each file, so it
    // goes from the film straight to the photo. `document` is assigned by then, as the copier
    // waits for a save before it asks the host.
    document.set((all) => removeAsset(all, 'song'))
    return `/shop${path}`
  })
  answers['editor:keep_media'] = keep
  const { document, atRest } = open()
  await atRest()
  expect(keep.mock.calls.map(([{ path }]) => path)).toEqual(['/clips/film.mp4', '/clips/photo.jpg'])
})

/** Lets files have these lengths; those of 0 seconds can't be read. */
const answerProbes = (secsOf: (path: string) => number) => {
  // Turned by 90 degrees, 1920 by 1080 is measured as 1080 by 1920, which is what a test below
  // expects.
  answers.probe_media = ({ filePath }) => ({
    path: filePath,
    duration_secs: secsOf(filePath),
    fps: 30,
    video_codec: 'h264',
    width: 1920,
    height: 1080,
    rotation: 90,
    pixel_format: 'yuv420p',
    audio_codec: 'aac',
    sample_rate: 48_000,
    channels: 2,
  })
}

test('a file that is gone says so, and is used again when it is back', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  answerProbes((path) => (hostState.files.has(path) ? 12 : 0))
  const document = createAtom(sampleDocument([], { assets: SAMPLE_ASSETS.slice(0, 1) }))
  const film = () => document.get().assets[0]
  onTestFinished(watchMedia('/shop', document, () => {}))
  await expect.poll(() => film()?.fault).toBe('FILE_GONE')
  // Only the fault is set on a missing file; the length stays, so clips keep something to refer
  // to.
  expect(film()?.durationSec).toBe(3600)

  hostState.files.set('/clips/film.mp4', { url: '', size: 1 })
  // Each poll moves the faked clock on by two seconds, so that the watcher comes to look again.
  const laterFault = async () => {
    await vi.advanceTimersByTimeAsync(2000)
    return film()?.fault
  }
  await expect.poll(laterFault).toBeUndefined()
  // An asset with a fault is measured again even though its length was known: 12 seconds replace
  // 3600.
  expect(film()).toMatchObject({ durationSec: 12, width: 1080, height: 1920 })

  hostState.files.delete('/clips/film.mp4')
  tellDeleted(['/clips/film.mp4'])
  await expect.poll(() => film()?.fault).toBe('FILE_GONE')
})

test('a place that answers late says nothing of the one that the user has shown since', async () => {
  const [film] = SAMPLE_ASSETS as [EditorAsset]
  const moved = { ...film, filePath: '/new/film.mp4' }
  hostState.files.set(moved.filePath, { url: '', size: 1 })
  const document = createAtom(sampleDocument([], { assets: [film] }))
  let answer = (_isThere: boolean) => {}
  const late = new Promise<boolean>((resolve) => {
    answer = resolve
  })
  // Only the first question is held back, the one about the old place; later ones get the fake
  // host's own answer.
  const ask = vi.spyOn(api.fs, 'exists').mockReturnValueOnce(late)
  onTestFinished(watchMedia('/shop', document, () => {}))
  await expect.poll(() => ask.mock.calls).toHaveLength(1)
  document.set((all) => ({ ...all, assets: [moved] }))
  answer(false)
  await expect.poll(() => ask.mock.calls.length).toBeGreaterThan(1) // looks for a copy
  // That nothing changes can't be polled for, so pending work gets a turn to finish first. The
  // late answer is dropped because the asset no longer has the path that was asked about.
  await new Promise((resolve) => setTimeout(resolve))
  expect(document.get().assets).toEqual([moved])
})

test.each([
  ['where it lay', '/clips/song.mp3'],
  ['copied into the project meanwhile', '/shop/editor/media/song/song.mp3'],
])('of what nothing could be read before, the user is told again: %s', async (_, filePath) => {
  // Changes the path while the file is being measured. Unlike a missing file, one that can't be
  // read is marked even if its path has changed, as a copy has the same content.
  const look = vi.fn(() => {
    changeAssets(document, (asset) => (asset.id === 'song' ? { ...asset, filePath } : asset))
    return 0
  })
  answerProbes(look)
  const [known, song] = SAMPLE_ASSETS as [EditorAsset, EditorAsset]
  // These are the values an audio file gets before it is read, so the watcher takes it for unread
  // and measures it again.
  const unread = { ...song, durationSec: 5, width: 0, height: 0 }
  for (const { filePath } of [known, unread])
    hostState.files.set(filePath ?? '', { url: '', size: 1 })
  const document = createAtom(sampleDocument([], { assets: [known, unread] }))
  onTestFinished(watchMedia('/shop', document, () => {}))
  await expect.poll(() => document.get().assets[1]?.fault).toBe('PROBE_FAILED')
  // The film's measures are known, so it is not probed.
  expect(look).toHaveBeenCalledExactlyOnceWith('/clips/song.mp3')
})
