/*
 * Runs real exports against a fake host and checks what they leave behind: the summary, the phase,
 * the calls on the saved and made channels, and the list of unfinished exports. Those channels
 * belong to their module and not to a single export, so listeners are taken off when a test
 * finishes.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { answers, sendHostEvent } from '../../gallery/fakeHost'
import { failure } from '../../gallery/fakeTasks'
import { hearMade, hearSaved } from '../madeFiles'
import { followStoredPaths } from '../storedProjectPaths'
import { exportVideos } from './exportVideos'
import { cancelRun, type ExportedVideo, exportPhase, makeVideoExport } from './videoExport'

vi.spyOn(console, 'error').mockReturnValue()

const VIDEOS: ExportedVideo[] = ['/a.mp4', '/b.mp4', '/c.mp4'].map((path) => ({ path }))

const PROGRESS = { percent: 50, fps: 30, speed: '1x', time_elapsed: '' }

/** An area that says nothing but how one file is made. */
function makeArea(make: (path: string) => void) {
  // The export isn't awaited here: it runs as far as its first await before this returns, so a
  // test can see the run under way and then wait for `exporting`.
  const made = vi.fn()
  onTestFinished(hearMade(made))
  let videos = VIDEOS
  const own = makeVideoExport<ExportedVideo>((change) => {
    videos = videos.map(change)
  })
  const exporting = exportVideos(own, VIDEOS, {
    async make({ path }, task_id) {
      make(path)
      return { task_id, output_path: `/out${path}`, success: true, error: null }
    },
    recipeOf: () => 'as it was',
  })
  return { ...own, exporting, made, phase: () => exportPhase(own) }
}

test('of three videos one fails: the user is told which and why, and the others are there', async () => {
  const { exporting, summary, run, made, phase } = makeArea((path) => {
    // A throw in `make` becomes a rejected promise, which the export turns into a failed result
    // with its problem; the loop then goes on with the next video.
    if (path === '/b.mp4') throw failure('IoError', 'DISK_FULL')
  })
  expect(phase()).toBe('busy')
  await exporting
  expect(summary.get()).toMatchObject({
    total: 3,
    done: 2,
    files: 2,
    isComplete: false,
    failures: [{ name: 'b.mp4', problem: 'DISK_FULL' }],
  })
  expect(made).toHaveBeenCalledExactlyOnceWith(['/out/a.mp4', '/out/c.mp4'])
  expect([run.get(), phase()]).toEqual([null, 'settling'])
})

test('each file is told of as soon as it is there, also a part of a film, and once', async () => {
  const saved = vi.fn()
  onTestFinished(hearSaved(saved))
  const told: unknown[] = []
  const own = makeVideoExport<ExportedVideo>(() => {})
  await exportVideos(own, VIDEOS.slice(0, 2), {
    async make({ path }, task_id) {
      told.push(saved.mock.calls.flat(2))
      const parts = [1, 2].map((part) => `/out${path}/${part}`)
      // Names the second part while `make` still runs. It has no `files_done`, so the count stays
      // as it was and only the path is told.
      sendHostEvent('ffmpeg:progress', { ...PROGRESS, task_id, file_path: parts[1] })
      told.push(saved.mock.calls.flat(2))
      return parts.map((output_path) => ({ task_id, output_path, success: true, error: null }))
    },
  })
  const [first, second] = [['/out/a.mp4/2', '/out/a.mp4/1'], '/out/b.mp4/2']
  // Taken before and after the progress event of each video: nothing, then a's part 2, then both
  // of a, then b's part 2 as well. Part 2 comes back in the result too, but isn't told again.
  expect(told).toEqual([[], first.slice(0, 1), first, [...first, second]])
  expect(saved.mock.calls.flat(2)).toEqual([...first, second, '/out/b.mp4/1'])
})

test('what was made before the user cancels is kept, and nothing has failed', async () => {
  const cancel = vi.fn()
  answers.cancel_task = cancel
  const { exporting, summary, run, made } = makeArea((path) => {
    if (path !== '/b.mp4') return
    // Cancelling first is what keeps this from counting as a failure: the loop looks at
    // `isCancelled` before it records one. Of 3 files 1 is there, so 2 are missing.
    cancelRun(run)
    throw failure('CancelledError')
  })
  await exporting
  expect(cancel).toHaveBeenCalledOnce()
  expect(summary.get()).toMatchObject({ done: 1, missing: 2, failures: [], isComplete: false })
  expect(made).toHaveBeenCalledExactlyOnceWith(['/out/a.mp4'])
})

test('what is made before an export is broken off goes on with the rest, also when its project has moved', async () => {
  const exportInto = async (folder: string, paths: string[], isBrokenOff = false) => {
    const { exportVideos } = await import('./exportVideos')
    const own = makeVideoExport<ExportedVideo>(() => {}, folder)
    const videos = paths.map((path) => ({ path }))
    await exportVideos(own, videos, {
      async make({ path }, task_id) {
        if (isBrokenOff && path !== paths[0]) {
          cancelRun(own.run)
          throw failure('CancelledError')
        }
        return { task_id, output_path: folder + path, success: true, error: null }
      },
    })
    return own.summary.get()
  }
  answers.cancel_task = () => true
  await exportInto('/out', ['/a.mp4', '/b.mp4', '/c.mp4'], true)
  followStoredPaths([{ from: '/out', to: '/new' }])
  vi.resetModules() // as the page starts anew
  // An export that completes in another folder ends only that folder's entries, so what waits
  // under `/new` must survive it.
  await exportInto('/other', ['/a.mp4'])
  const rest = await exportInto('/new', ['/b.mp4', '/c.mp4'])
  expect(rest?.earlier).toEqual(['/new/a.mp4', '/new/b.mp4', '/new/c.mp4'])
  // The export before this one reached its end and cleared the folder, so only the new file is
  // listed.
  const next = await exportInto('/new', ['/d.mp4'])
  expect(next?.earlier).toEqual(['/new/d.mp4'])
})
