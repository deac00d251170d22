/*
 * Drives sceneWork through its actions against a fake host, and checks the state, the undo history
 * and the requests that reach the host. A test usually opens a project from a stored draft, acts,
 * waits until the work is at rest and then looks. The fake host, its files and its answers are
 * shared by the tests, so they are set back before each one, and an opened project is stopped when
 * its test ends.
 */
import { toast } from 'sonner'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { SceneDetectResult } from '../../../../common/scenes'
import { DEFAULT_SCENE_EDITS, type SceneEdits } from '../../../../common/scenes/edits'
import type { UploadPlanEntry } from '../../../../common/tiktok'
import { answers, hostState } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { folderOf } from '../../../kit/format'
import { newsOf } from '../../../project/workNews'
import { replaceQuestion } from '../../tiktok/replaceWaiting'
import { cutAt, resetSceneHost, sceneAnswers, sceneHost } from '../gallery/fakeSceneHost'
import { MAX_SCENE_VIDEOS } from './sceneList'
import type { SceneVideo } from './sceneVideo'
import { addSceneVideos, sceneWork } from './sceneWork'

const CLIP = '/clips/clip.mp4'

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  // Puts back the scene answers that an earlier test may have replaced with its own.
  Object.assign(answers, sceneAnswers)
  resetSceneHost()
  hostState.files.clear()
})

/**
 * Cuts at 2 and 5 make three parts by default. Edits go in the third argument, because edits
 * inside the second would be overwritten by the last line.
 */
const stored = (path: string, own: Partial<SceneVideo> = {}, edits?: Partial<SceneEdits>) => ({
  path,
  baseName: 'clip',
  cuts: cutAt(2, 5),
  durationSecs: 10,
  ...own,
  edits: { ...DEFAULT_SCENE_EDITS, ...edits },
})

/** Opens a project with these videos. */
async function open(...videos: SceneVideo[]) {
  // The files have to be there before the work starts, or the videos would be found missing; tests
  // that need a missing file delete it afterwards.
  for (const { path } of videos) hostState.files.set(path, { url: '', size: 1 })
  sceneHost.draft = { version: 1, videos }
  const work = await sceneWork.start({ id: 'p1', dir: '/shop' })
  onTestFinished(work.stop)
  return {
    ...work,
    // Read anew at each call, since a change puts a new object in the list and an earlier one
    // would show old values.
    first: () => work.state.get().videos[0] as SceneVideo,
    // Waits for the end of being busy and not for one certain phase, so an export that ends in
    // "settling" counts as at rest too.
    atRest: () => expect.poll(work.phase.get).not.toBe('busy'),
  }
}

const times = ({ cuts }: SceneVideo) => cuts?.map(({ pts_time }) => pts_time)

test('a video whose drive is unplugged stays with its edits, and is back with the drive', async () => {
  // Just these two are faked, so that the wait for the drive can be skipped by hand further down.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const before = await open(stored(CLIP, {}, { speed: 2 }))
  before.stop()
  hostState.files.delete(CLIP)
  const work = await sceneWork.start({ id: 'p1', dir: '/shop' })
  onTestFinished(work.stop)
  await expect.poll(() => work.state.get().videos[0]?.fault).toBe('FILE_GONE')
  // Any change makes the draft be saved, which shows that the edits are still written while the
  // file is gone.
  work.actions.handleSettingsChange({ format: 'mkv' })
  expect(sceneHost.draft?.videos[0]).toMatchObject({ path: CLIP, edits: { speed: 2 } })

  hostState.files.set(CLIP, { url: '', size: 1 })
  // Each poll moves the faked clock on by two seconds, so the file is looked for again without an
  // action of the user and without a real wait.
  const laterFault = async () => {
    await vi.advanceTimersByTimeAsync(2000)
    return work.state.get().videos[0]?.fault
  }
  await expect.poll(laterFault).toBeUndefined()
})

test('cuts that were found are one step, and leave alone what is left out or was edited meanwhile', async () => {
  // Mark 3 lies in the dropped part from 2 to 5 and mark 8 in the kept part after it, so the
  // search may clear the second override but not the first.
  const own = [3, 8].map((mark) => ({ mark, patch: { volume: 2 } }))
  const { actions, history, first, atRest } = await open(
    stored(CLIP, {}, { dropped: [3], speed: 2, overrides: own }),
  )
  actions.handleUpdateEdits(CLIP, { rotate: 90 })
  actions.handleDetectOne(CLIP)
  // Made while the search is still running, so the result has to be applied to the video as it is
  // then, not as it was at the start.
  actions.handleUpdateEdits(CLIP, { volume: 0.5 })
  await atRest()
  // The host finds 3 and 7. The 3 falls into the dropped part and is ignored, 7 joins, and 2 and 5
  // stay because they are edges of what is kept.
  expect(times(first())).toEqual([2, 5, 7])
  expect(first().edits).toMatchObject({ dropped: [3], speed: 2, rotate: 90, volume: 0.5 })
  expect(first().edits.overrides).toEqual(own.slice(0, 1))

  history.get().handleUndo()
  expect(times(first())).toEqual([2, 5])
  // Undoing takes back the cuts alone; the rotation made before the search and the volume set
  // during it both stay.
  expect(first().edits).toMatchObject({ dropped: [3], rotate: 90, volume: 0.5 })
  history.get().handleRedo()
  expect(times(first())).toEqual([2, 5, 7])
})

test('all videos are searched for cuts in one step, but for those that the user takes out', async () => {
  const paths = ['/clips/1.mp4', '/clips/2.mp4', '/clips/3.mp4']
  const { actions, history, state, atRest } = await open(...paths.map((path) => stored(path)))
  const allTimes = () => state.get().videos.map(times)
  actions.handleDetect()
  actions.handleCancelDetection('/clips/2.mp4')
  await atRest()
  // Nothing is dropped here, so the old cuts at 2 and 5 lie inside the kept span and give way to
  // those found.
  const found = [3, 7]
  expect(allTimes()).toEqual([found, [2, 5], found])
  expect(history.get().handleUndo()).toEqual(['/clips/1.mp4', '/clips/3.mp4'])
  expect(allTimes()).toEqual([
    [2, 5],
    [2, 5],
    [2, 5],
  ])
  // One undo has emptied the history, which proves that both videos were changed in a single step.
  expect(history.get().canUndo).toBe(false)
})

test('a video that is taken out of a search can be searched anew meanwhile', async () => {
  const paths = ['/clips/1.mp4', '/clips/2.mp4']
  const { actions, atRest } = await open(...paths.map((path) => stored(path)))
  // Wraps the usual answer, so the search works as before while its calls are recorded.
  const detect = vi.fn(sceneAnswers.scene_detect)
  answers.scene_detect = detect
  actions.handleDetect()
  actions.handleCancelDetection('/clips/2.mp4')
  actions.handleDetectOne('/clips/2.mp4')
  await atRest()
  // Three searches were asked for but two reach the host: the one that was cancelled for the
  // second video is never sent, and its new one is.
  expect(detect.mock.calls.map(([{ input }]) => input.input_path)).toEqual(paths)
})

test.each<[string, () => Promise<SceneDetectResult>]>([
  ['fails', () => Promise.reject(new Error('refused'))],
  ['finds none', async () => ({ input_path: CLIP, cuts: [] })],
])('a search for cuts that %s changes nothing', async (_, detect) => {
  answers.scene_detect = detect
  const { actions, history, first, atRest } = await open(stored(CLIP, {}, { dropped: [3] }))
  actions.handleDetectOne(CLIP)
  await atRest()
  expect(times(first())).toEqual([2, 5])
  expect(first().edits.dropped).toEqual([3])
  expect(history.get().canUndo).toBe(false)
})

test('a step back says whose edits it changed, and a file that was replaced is measured again', async () => {
  const other = '/clips/other.mp4'
  const { actions, history, state } = await open(stored(CLIP), stored(other))
  // The stored length is 10 and the host measures 12. Waiting for it shows that measuring is no
  // step of its own, as the undo then answers with the edited video alone.
  await expect.poll(() => state.get().videos.map((video) => video.durationSecs)).toEqual([12, 12])
  actions.handleUpdateEdits(other, { speed: 2 })
  expect(history.get().handleUndo()).toEqual([other])
})

test('while a video is exported nothing else runs, and no step is taken back', async () => {
  // The host leaves the split unanswered, so the export is still running at every check below.
  sceneHost.silentAfter = 0
  const { actions, history, phase, first } = await open(stored(CLIP))
  // Gives the history a step, so that canUndo is false because of the export and not for want of
  // something to undo.
  actions.handleUpdateEdits(CLIP, { speed: 2 })
  const detect = vi.fn(sceneAnswers.scene_detect)
  const split = vi.fn(sceneAnswers.scene_split)
  Object.assign(answers, { scene_detect: detect, scene_split: split })
  actions.handleExport()
  actions.handleExport()
  actions.handleDetectOne(CLIP)
  history.get().handleUndo()
  await expect.poll(() => split.mock.calls.length).toBe(1)
  expect(detect).not.toHaveBeenCalled()
  expect(history.get().canUndo).toBe(false)
  expect(first().edits.speed).toBe(2)
  expect(phase.get()).toBe('busy')
})

test('a search for cuts looks at what is kept, and only its own video waits', async () => {
  const other = '/clips/other.mp4'
  // Mark 1 drops the part from 0 to 2 and the trim ends the video at 9, so the search is expected
  // to span 2 to 9.
  const { actions, history, state, atRest } = await open(
    stored(CLIP, {}, { dropped: [1], trimEnd: 9 }),
    stored(other, { baseName: 'other' }),
  )
  await expect.poll(() => state.get().videos.map((video) => video.durationSecs)).toEqual([12, 12])
  const detect = vi.fn(sceneAnswers.scene_detect)
  answers.scene_detect = detect
  sceneHost.silentAfter = 0
  actions.handleDetectOne(CLIP)
  expect(detect.mock.lastCall?.[0].input).toMatchObject({ start_secs: 2, end_secs: 9 })

  actions.handleUpdateEdits(other, { speed: 2 })
  expect(history.get().handleUndo()).toEqual([other])
  // The host answers again from here on, while the search begun before it stays open.
  sceneHost.silentAfter = Number.POSITIVE_INFINITY
  actions.handleExport()
  // Two videos are in the list, but the one still being searched is left out of the export, hence
  // a total of 1.
  await expect.poll(() => state.get().summary).toMatchObject({ total: 1, isComplete: true })
  actions.handleCancelDetection(CLIP)
  await atRest()
  expect(times(state.get().videos[0] as SceneVideo)).toEqual([2, 5])
})

test('an export names what could not be saved, and why', async () => {
  const [damaged, full, gone] = ['/clips/damaged.mp4', '/clips/full.mp4', '/clips/gone.mp4']
  // Without cuts the video is a single part, and mark 5 drops it, so there is nothing to export
  // and it is missing from the total.
  const dropped = stored('/clips/nothing.mp4', { cuts: null }, { dropped: [5] })
  const { actions, state, phase, atRest } = await open(
    ...[stored(CLIP), stored(damaged, { baseName: 'damaged' })],
    ...[stored(full, { baseName: 'full' }), dropped, stored(gone, { baseName: 'gone' })],
  )
  sceneHost.problems = {
    'damaged.mp4': { problem: 'DAMAGED' },
    'full.mp4': { problem: 'DISK_FULL', clips: [1, 2] },
  }
  hostState.files.delete(gone)
  await expect.poll(() => state.get().videos).toHaveLength(5)
  actions.handleExport()
  await atRest()
  // Four files are the three clips of the first video and the one of the full disk's three that
  // was saved. That video counts as done and as failed, while the other two failures saved
  // nothing.
  expect(state.get().summary).toMatchObject({
    total: 4,
    done: 2,
    files: 4,
    failures: [
      { path: damaged, name: 'damaged', problem: 'DAMAGED' },
      { path: full, name: 'full', parts: { failed: 2, total: 3 }, problem: 'DISK_FULL' },
      { path: gone, name: 'gone', problem: 'FILE_GONE' },
    ],
    isComplete: false,
  })
  expect(phase.get()).toBe('settling')
})

test('what was exported well is to be exported again after an edit, and failures stay', async () => {
  const { state, actions, first, atRest } = await open(stored(CLIP))
  const exportAndEdit = async (speed: number) => {
    actions.handleExport()
    await atRest()
    // Taken before the edit, so the two answers compare the summary before and after it.
    const { summary } = state.get()
    actions.handleUpdateEdits(first().path, { speed })
    actions.handleAddVideos([]) // the user has closed the file dialog
    return [summary?.isComplete, state.get().summary?.isComplete]
  }
  expect(await exportAndEdit(2)).toEqual([true, undefined])
  sceneHost.problems = { 'clip.mp4': { problem: 'DAMAGED' } }
  // Unlike a complete summary, one with failures outlives the edit, so the user can still read
  // what went wrong.
  expect(await exportAndEdit(3)).toEqual([false, false])
})

test('the user hears once of films whose cuts were looked for at the same time', async () => {
  const other = '/clips/b.mp4'
  const { actions, news, atRest } = await open(stored(CLIP), stored(other, { baseName: 'b' }))
  const told = vi.fn()
  news?.subscribe(told)
  actions.handleDetectOne(CLIP)
  actions.handleDetectOne(other)
  await atRest()
  // Two cuts found in each video make three parts apiece, told as one piece of news with 6 and not
  // as two with 3.
  await expect.poll(() => told.mock.calls).toEqual([[newsOf('cut', 6, 0)]])
})

test('a project that is only looked at stays as it is', async () => {
  const before = await open(stored(CLIP))
  // The first session has to finish measuring and storing, or the second would learn something new
  // and rightly save it.
  await expect.poll(() => before.first().width).toBeTruthy()
  before.stop()
  const save = vi.fn(answers['draft:save'])
  const probe = vi.fn(answers.probe_media)
  Object.assign(answers, { probe_media: probe, 'draft:save': save })
  const work = await sceneWork.start({ id: 'p1', dir: '/shop' })
  onTestFinished(work.stop)
  await expect.poll(() => probe.mock.settledResults[0]?.type).toBe('fulfilled')
  // A timer runs after the promise callbacks that are already due, so a save set off by the probe
  // would have been seen by now.
  await new Promise((resolve) => setTimeout(resolve)) // all that follows from it
  expect(save).not.toHaveBeenCalled()
})

test('a project that is closed cancels its export, and hears no more of it', async () => {
  // The first split is answered and the second is not, which holds the export at one video done.
  sceneHost.silentAfter = 1
  const cancel = vi.fn(sceneAnswers.cancel_task)
  answers.cancel_task = cancel
  const { actions, state, stop, atRest } = await open(
    stored(CLIP),
    stored('/clips/b.mp4', { baseName: 'b' }),
    stored('/clips/c.mp4', { baseName: 'c' }),
  )
  actions.handleExport()
  await expect.poll(() => state.get().run?.done).toBe(1)
  // Read before stopping, while the run still names the task of the second video.
  const taskId = state.get().run?.taskId
  stop()
  expect(cancel).toHaveBeenCalledExactlyOnceWith({ taskId })
  await atRest()
  // The three files of the first video stay counted, and the split that was broken off is not
  // listed as a failure.
  expect(state.get().summary).toMatchObject({ done: 1, files: 3, failures: [], isComplete: false })
})

test('a list has room for thirty videos, each with a folder of its own, and says what finds none', async () => {
  const warn = vi.spyOn(toast, 'warning')
  const { actions, state } = await open()
  const paths = Array.from({ length: 35 }, (_, index) => `/clips/${index}.mp4`)
  actions.handleAddVideos([CLIP, '/usb/Clip.MOV', CLIP, ...paths, ...paths])
  // 37 different paths compete for 30 places, so 7 are left out; repeated paths are not counted.
  expect(warn.mock.lastCall?.[0]).toBe(i18n.t('sceneWorkflow.leftOut', { count: 7 }))
  const { videos } = state.get()
  expect(videos).toHaveLength(MAX_SCENE_VIDEOS)
  // Names are compared without regard to case, so Clip.MOV from another folder gets a number
  // although it is spelled differently.
  expect(videos.slice(0, 3).map(({ baseName }) => baseName)).toEqual(['clip', 'Clip (2)', '0'])
})

test('videos that arrive late join a project that is closed by now', async () => {
  const { stop } = await open(stored(CLIP))
  stop()
  // With the project closed there is no running work to take the video, so it has to turn up in
  // the stored draft, after those already there.
  await addSceneVideos('/shop', ['/import/late.mp4'])
  expect(sceneHost.draft?.videos.map(({ path }) => path)).toEqual([CLIP, '/import/late.mp4'])
})

test.each([
  ['missing', 'Missing'],
  ['unusable', 'Unusable'],
] as const)(
  'a search without soft changes, for their model is %s, says so',
  async (softCuts, reason) => {
    const warn = vi.spyOn(toast, 'warning')
    const { actions, first, atRest } = await open(stored(CLIP))
    sceneHost.softCuts = softCuts
    actions.handleSoftChangesChange(true)
    actions.handleDetectOne(CLIP)
    await atRest()
    // The search does not fail for want of the model: the ordinary cuts are still found, and the
    // warning comes on top.
    expect(times(first())).toEqual([3, 7])
    const description = i18n.t(`sceneDetector.softChanges${reason}`)
    await expect.poll(() => warn.mock.lastCall?.[1]).toMatchObject({ description })
  },
)

function waitForTikTok(videoPath: string) {
  const waiting = { id: 'a', videoPath, projectId: 'p1' } as UploadPlanEntry
  const list = vi.spyOn(answers, 'tiktok:plan_list').mockReturnValue([waiting])
  // The answers outlive a test, so without this the clip would go on waiting in those that follow.
  onTestFinished(() => list.mockRestore())
}

test('a clip that waits for TikTok is kept where fewer clips replace the earlier ones', async () => {
  const { actions, atRest } = await open(stored(CLIP))
  actions.handleExport()
  await atRest()
  const waiting = '/shop/edited-videos/clip/clip-scene-002.mp4'
  waitForTikTok(waiting)
  const split = vi.spyOn(answers, 'scene_split')
  onTestFinished(() => split.mockRestore())
  // No cuts make a single clip, so the second clip of the earlier export would have no successor
  // and has to be named to the host as one to keep.
  actions.handleUpdateCuts(CLIP, [])
  actions.handleExport()
  await expect.poll(replaceQuestion.get).not.toBeNull()
  replaceQuestion.get()?.answer('replace')
  await atRest()
  expect(split.mock.lastCall?.[0].input.keep).toEqual([waiting])
})

test('clips that wait for TikTok stay where the user keeps both, and the next export replaces the others', async () => {
  const { actions, atRest, first } = await open(stored(CLIP))
  // The host lists clips, several to a folder, so the set leaves one entry per folder.
  const saved = () => [...new Set(sceneHost.clips.map(({ path }) => folderOf(path)))]
  actions.handleExport()
  await atRest()
  const folder = '/shop/edited-videos/clip'
  const videoPath = `${folder}/clip-scene-002.mp4`
  waitForTikTok(videoPath)

  actions.handleUpdateCuts(CLIP, cutAt(4))
  actions.handleExport()
  await expect.poll(replaceQuestion.get).toMatchObject({ waiting: [{ path: videoPath }] })
  replaceQuestion.get()?.answer('keepBoth')
  await atRest()
  // The video itself takes the new name, which is why later exports go to the second folder.
  expect([saved(), first().baseName]).toEqual([[`${folder} (2)`, folder], 'clip (2)'])

  actions.handleUpdateCuts(CLIP, cutAt(3))
  actions.handleExport()
  // No question is answered this time: the waiting clip lies in the first folder, and the export
  // replaces the second.
  await atRest()
  expect(saved()).toHaveLength(2)
})
