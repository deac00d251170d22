/*
 * Tests the export of a document from the check of its clips to what the user is told at the end.
 * Most tests call begin, which fills the faked host with the sample files and starts the export at
 * once, then change the answers or the state while it is under way, and await it last. The input
 * that reaches the host is kept in asked, so a test can look at what was sent, or see that the
 * host was not asked at all. The save dialog, the revealing of files and the toasts are spied on,
 * because they are what the user notices.
 */
import { toast } from 'sonner'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { EditorExportInput, ExportClip } from '../../../../common/editor'
import type { FileProblem } from '../../../../common/media'
import {
  defaultPostSettings,
  type UploadJob,
  type UploadPlanEntry,
} from '../../../../common/tiktok'
import { answers, hostState } from '../../../gallery/fakeHost'
import { cancelRun } from '../../../project/exportWorkflow/videoExport'
import { hearMade } from '../../../project/madeFiles'
import { sampleAccount } from '../../tiktok/gallery/sampleAccount'
import { replaceQuestion } from '../../tiktok/replaceWaiting'
import { upsertProfile } from '../../tiktok/work/tiktokProfiles'
import type { EditorDocument } from '../document/editorDocument'
import { SAMPLE_ASSETS, sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { exportDocument, makeDocumentExport } from './exportDocument'
import { exportNews } from './outcomeToast'

vi.spyOn(console, 'error').mockReturnValue()
const save = vi.spyOn(api.dialog, 'save')
const reveal = vi.spyOn(api.shell, 'reveal')

/** The host's answer, but for what it is asked for. */
let answer: { success: boolean; error: string | null; problem?: FileProblem; file?: string }
/**
 * Stays undefined when an export ends before it gets to the host.
 */
let asked: EditorExportInput | undefined

/**
 * Starts the export but does not wait for it: exporting is the promise, and the other fields are
 * the state of that export. A test may thus still set isShown, answer or the save dialog after
 * this call.
 */
function begin(document: EditorDocument, format: 'mp4' | 'mp3' = 'mp4', gone?: string) {
  const made = vi.fn()
  onTestFinished(hearMade(made))
  save.mockClear()
  reveal.mockClear()
  asked = undefined
  answer = { success: true, error: null }
  for (const { filePath } of SAMPLE_ASSETS) {
    if (filePath) hostState.files.set(filePath, { url: '', size: 1 })
  }
  // Taken away after the loop has put the sample files there, so that one of them can be gone from
  // the start.
  hostState.files.delete(gone ?? '')
  answers.editor_export = ({ taskId, input }) => {
    asked = input
    // The answer is read when the host is asked and not when begin runs, so a test can replace it
    // in between.
    return { task_id: taskId, output_path: input.output_path, ...answer }
  }
  exportNews.set(null)
  const own = makeDocumentExport({ id: 'p1', dir: '/shop' })
  return { ...own, made, exporting: exportDocument(own, document, 'Giày a/b:c', format) }
}

test('the host gets what is seen or heard, and nothing else', async () => {
  const song = { trackId: 'a1', assetId: 'song' }
  // The photo lies over the first film from second 1 to 2, which leaves that film uncovered from 0
  // to 1 and from 2 to 4. The fade of 9 seconds is cut to the 4 of its clip. The silent song and
  // the clip with an unknown asset must not reach the host.
  const document = sampleDocument([
    sampleClip('covered', 0, 4, { fadeInSec: 9, volume: 0.5, speed: 2 }),
    sampleClip('over it', 1, 1, { assetId: 'photo', transform: { ...PLACE, x: -40 } }),
    sampleClip('frozen', 4, 1, { freeze: { sourceSec: 3 }, speed: 2 }),
    sampleClip('heard', 0, 9, { ...song, audioFx: { denoise: true, enhance: false, duck: true } }),
    sampleClip('neither', 0, 99, { ...song, silent: true }),
    sampleClip('lost', 0, 99, { assetId: 'of another project' }),
  ])
  await begin(document).exporting
  const film = { kind: 'video', input_path: '/clips/film.mp4', fade_in_sec: 0 } as const
  const uncovered = [
    { start_sec: 0, end_sec: 1 },
    { start_sec: 2, end_sec: 4 },
  ]
  const expected: Partial<ExportClip>[] = [
    {
      ...film,
      speed: 2,
      fade_in_sec: 4,
      audio: { volume: 0.5, heard: uncovered },
      visual: expect.objectContaining({
        z_order: 0,
        draw_w: 1080,
        draw_h: 1920,
        center_x: 540,
        seen: uncovered,
      }),
    },
    { kind: 'image', visual: expect.objectContaining({ z_order: 1, center_x: 500 }) },
    { ...film, speed: 1, freeze: { source_sec: 3 } },
    { kind: 'audio', audio: { volume: 1, denoise: true, duck: true } },
  ]
  // Comparing whole arrays also fixes the number and the order of the clips: six go in, four come
  // out.
  expect(asked?.clips).toEqual(expected.map((clip) => expect.objectContaining(clip)))
  // objectContaining does not notice a part too many, so it is checked here which clips have sound
  // and which have a picture. The frozen film has no sound.
  expect(asked?.clips.map(({ audio, visual }) => [!!audio, !!visual])).toEqual([
    [true, true],
    [false, true],
    [false, true],
    [true, false],
  ])
})

/**
 * Used in the test above, which works because its body runs after the whole module has been
 * evaluated.
 */
const PLACE = sampleClip('', 0, 1).transform
const photo = sampleClip('photo', 0, 1, { assetId: 'photo' })

test.each([
  ['noClips', 'mp4', []],
  ['noClips', 'mp3', []],
  ['noAudio', 'mp3', [photo]],
] as const)('nothing to export: %s, %s', async (refusal, format, clips) => {
  // A photo is enough for a video but has no sound, so the same kind of document is refused as mp3
  // for another reason than an empty one. A refusal leaves neither a run nor a summary.
  const own = begin(sampleDocument([...clips]), format)
  await own.exporting
  expect([own.refusal.get(), own.run.get(), own.summary.get()]).toEqual([refusal, null, null])
  expect(save).not.toHaveBeenCalled()
})

test('a missing file is named before the user is asked where to save', async () => {
  const own = begin(sampleDocument([sampleClip('film', 1, 1), photo]), 'mp4', '/clips/film.mp4')
  await own.exporting
  expect(own.summary.get()?.failures).toEqual([
    { path: '/clips/film.mp4', name: 'film.mp4', problem: 'FILE_GONE' },
  ])
  expect(save).not.toHaveBeenCalled()
})

// The folder is opened just where both hold: the application is in front and the file lies outside
// the project's own folder.
test.each([
  ['/home/lan/Documents/a.mp4', true, true],
  ['/home/lan/Documents/a.mp4', false, false],
  ['/shop/editor-videos/a.mp4', true, false],
])(
  'a finished video is shown in its folder: %s, while the application is in front: %s',
  async (path, isInFront, isRevealed) => {
    vi.spyOn(globalThis.document, 'hasFocus').mockReturnValue(isInFront)
    save.mockResolvedValueOnce(path)
    const own = begin(sampleDocument([photo]))
    await own.exporting
    expect(own.summary.get()?.isComplete).toBe(true)
    expect(reveal.mock.calls).toEqual(isRevealed ? [[path]] : [])
    // Whether the folder is opened or not, those who listen for made files hear of it once.
    expect(own.made).toHaveBeenCalledExactlyOnceWith([path])
  },
)

// The name offered is the project's with / and : turned into -. A number is added when that name
// is taken, also when it differs just in upper and lower case.
test('an earlier export is not suggested to be replaced', async () => {
  const suggested = async (format: 'mp4' | 'mp3') => {
    await begin(sampleDocument([sampleClip('film', 0, 1)]), format).exporting
    return save.mock.lastCall?.[0].defaultPath
  }
  expect(await suggested('mp4')).toBe('/shop/editor-videos/Giày a-b-c.mp4')
  hostState.files.set('/shop/editor-videos/GIÀY A-B-C.mp4', { url: '', size: 1 })
  expect(await suggested('mp4')).toBe('/shop/editor-videos/Giày a-b-c (2).mp4')
  // The extension counts too: the mp4 of the same name does not stand in the way of an mp3.
  expect(await suggested('mp3')).toBe('/shop/editor-videos/Giày a-b-c.mp3')
  // If the folder cannot be read, the plain name is offered and the export goes on.
  vi.spyOn(api.fs, 'readdir').mockRejectedValueOnce(new Error('The drive does not answer'))
  expect(await suggested('mp4')).toBe('/shop/editor-videos/Giày a-b-c.mp4')
})

// Replacing writes to the old path without asking where to save, keeping both asks with a numbered
// name, and null ends the export before the host is asked.
test.each([
  { answer: 'replace', made: 'Giày a-b-c.mp4', isAsked: false },
  { answer: 'keepBoth', made: 'Giày a-b-c (2).mp4', isAsked: true },
  { answer: null, made: undefined, isAsked: false },
] as const)(
  'where an earlier export waits for TikTok, the user decides: $answer',
  async ({ answer, made, isAsked }) => {
    const videoPath = '/shop/editor-videos/Giày a-b-c.mp4'
    hostState.files.set(videoPath, { url: '', size: 1 })
    const waiting = { id: 'a', videoPath, projectId: 'p1' } as UploadPlanEntry
    const list = vi.spyOn(answers, 'tiktok:plan_list').mockReturnValue([waiting])
    onTestFinished(() => list.mockRestore())
    const own = begin(sampleDocument([photo]))
    // Stands for a user who accepts the name that is offered.
    save.mockImplementationOnce(async ({ defaultPath }) => defaultPath ?? null)
    // The export waits for this question, so it has to be answered before exporting is awaited, or
    // the test would hang.
    await expect.poll(replaceQuestion.get).toMatchObject({ waiting: [{ path: videoPath }] })
    replaceQuestion.get()?.answer(answer)
    await own.exporting
    expect(asked?.output_path).toBe(made && `/shop/editor-videos/${made}`)
    expect(save).toHaveBeenCalledTimes(isAsked ? 1 : 0)
  },
)

test('the user is told where TikTok has an earlier export and is yet to show it', async () => {
  const videoPath = '/shop/editor-videos/Giày a-b-c.mp4'
  hostState.files.set(videoPath, { url: '', size: 1 })
  upsertProfile(sampleAccount('shop'))
  const job = { videoPath, videoName: 'Giày a-b-c.mp4', profileId: 'shop', status: 'completed' }
  // The job counts as completed, so nothing waits to be replaced: the new file gets a number, and
  // a warning names the earlier one.
  const posted = { ...job, settings: defaultPostSettings() } as UploadJob
  const list = vi.spyOn(answers, 'tiktok:jobs_list').mockReturnValue({ p1: [posted] })
  onTestFinished(() => list.mockRestore())
  const tell = vi.spyOn(toast, 'warning')
  const own = begin(sampleDocument([photo]))
  save.mockImplementationOnce(async ({ defaultPath }) => defaultPath ?? null)
  await own.exporting
  expect(asked?.output_path).toBe('/shop/editor-videos/Giày a-b-c (2).mp4')
  await expect
    .poll(() => tell.mock.calls)
    .toEqual([[expect.stringContaining('Giày a-b-c.mp4'), expect.anything()]])
})

test.each([true, false])(
  'whoever goes on with something else keeps the keyboard, and is told at the end; in the editor: %s',
  async (isShown) => {
    const own = begin(sampleDocument([photo]))
    // In both cases the news goes out and the folder stays closed, since the user has put the
    // dialog aside. The difference is in the summary, which is dropped while the editor is shown
    // and kept otherwise.
    own.isShown.set(isShown)
    own.isAside.set(true)
    await own.exporting
    expect(exportNews.get()).toEqual({ project: own.project, path: own.file.get() })
    expect(reveal).not.toHaveBeenCalled()
    expect(own.summary.get() === null).toBe(isShown) // else it waits until the user is back
  },
)

test('of many files, the damaged one is named', async () => {
  const own = begin(sampleDocument([photo]))
  // The host names the file it stumbled over, and the failure bears that name instead of the one
  // of the export.
  answer = { success: false, error: '', problem: 'DAMAGED', file: '/clips/photo.jpg' }
  await own.exporting
  expect(own.summary.get()?.failures).toMatchObject([{ name: 'photo.jpg', problem: 'DAMAGED' }])
  expect(reveal).not.toHaveBeenCalled()
})

// Columns: what goes away, the host's problem and file, then the name and problem the user should
// see. A lost clip is named itself. If the project folder is gone, that outweighs the host's word
// about a single file. If the host reports the project gone while /shop is still there, the target
// on /usb is told as not answering.
test.each<[string, FileProblem, string | undefined, string, FileProblem]>([
  ['/clips/photo.jpg', 'FILE_GONE', undefined, 'photo.jpg', 'FILE_GONE'],
  ['/shop', 'FILE_GONE', '/shop/editor/media/1/song.mp3', 'a.mp4', 'PROJECT_GONE'],
  ['/usb', 'PROJECT_GONE', undefined, 'a.mp4', 'NO_ANSWER'],
])('where %s goes meanwhile, that is told', async (gone, problem, file, name, told) => {
  // The project folder needs an entry of its own here, so that the host can tell whether it is
  // still there.
  hostState.files.set('/shop', { url: '', size: 0 })
  onTestFinished(() => void hostState.files.delete('/shop'))
  const own = begin(sampleDocument([photo]))
  // The loss happens while the save dialog is open, which is after the first look for files that
  // are gone.
  save.mockImplementationOnce(async () => {
    hostState.files.delete(gone)
    return '/usb/a.mp4'
  })
  answer = { success: false, error: '', problem, file }
  await own.exporting
  expect(own.summary.get()?.failures).toMatchObject([{ name, problem: told }])
})

// In the editor the dialog shows the failure, so a toast would say it twice. Elsewhere the toast
// is what tells it, and the summary is kept in both cases.
test.each([true, false])(
  'a failure is told wherever the user is; in the editor: %s',
  async (isShown) => {
    const tell = vi.spyOn(toast, 'error').mockReturnValue('')
    const own = begin(sampleDocument([photo]))
    own.isShown.set(isShown)
    answer = { success: false, error: 'no' }
    await own.exporting
    expect(own.summary.get()?.isComplete).toBe(false)
    expect(tell).toHaveBeenCalledTimes(isShown ? 0 : 1)
  },
)

test('after the user has cancelled, nothing is left to tell', async () => {
  const own = begin(sampleDocument([photo]))
  answers.cancel_task = () => true
  answer = { success: false, error: 'CancelledError' }
  // Cancels as soon as a run is announced. The check of isCancelled keeps the change made by
  // cancelling from setting off another cancel.
  const subscription = own.run.subscribe((run) => {
    if (run && !run.isCancelled) cancelRun(own.run)
  })
  await own.exporting
  subscription.unsubscribe()
  // That asked is undefined shows that the export stopped before the host got its input, so a
  // cancelled run ends with neither a summary nor a failure.
  expect([own.run.get(), own.summary.get(), asked]).toEqual([null, null, undefined])
})
