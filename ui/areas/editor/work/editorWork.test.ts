/*
 * Runs the work of the editor against a fake host, without any view. `answers` holds what the host
 * replies to each command, `hostState.files` what lies on its disk, and `file.text` the saved
 * draft. A test opens a project with `open`, changes it through `actions`, and reads the result
 * from the atoms or, with `saved`, from the draft. Changes are saved after a pause, so a test
 * either moves the fake timers on or awaits `isAllSaved`, which needs no timer to run out. Setting
 * `file.text` before `open` decides what the project begins with.
 */
import { toast } from 'sonner'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { EditorScene } from '../../../../common/editor'
import { answers, hostState } from '../../../gallery/fakeHost'
import { baseName } from '../../../kit/format'
import { isAllSaved, missingFolders } from '../../../project/backgroundSaves'
import { addAssetClip, removeAsset } from '../document/assetClips'
import { deleteClips } from '../document/clipList'
import { changeClip, select } from '../document/editorDocument'
import { addText } from '../document/overlays'
import { SAMPLE_ASSETS, sampleClip } from '../gallery/sampleDocument'
import { editorWork } from './editorWork'

/**
 * Stays the same object throughout, as the answers below read and write it. Null means that
 * nothing has been saved yet.
 */
const file = { text: null as string | null }
const trash = vi.fn()
/** Of the files that the host was told to copy, with what was saved by then. */
let noted: { assetId: string; path: string; saved: string | null }[]

beforeEach(() => {
  // Only these two are faked, so promises still settle by themselves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  file.text = null
  trash.mockClear()
  noted = []
  // The host's state and the answers outlive a test. The files are cleared, and the answers set
  // here replace those that a test has put in their place, such as a `draft:save` that fails.
  hostState.files.clear()
  Object.assign(answers, {
    'draft:load': () => file.text,
    'draft:save'({ text }: { text: string }) {
      file.text = text
    },
    'editor:trash_other_media': trash,
    'editor:note_imports'(files: typeof noted) {
      // Keeps the draft as it is at this moment, which shows later whether the host was told
      // before or after a save.
      noted.push(...files.map(({ assetId, path }) => ({ assetId, path, saved: file.text })))
    },
    'editor:keep_media': () => new Promise(() => {}), // a film of many gigabytes
    // Each file is said to be a film of 12 seconds, which is the length that its clip then gets.
    probe_media: ({ filePath }: { filePath: string }) => ({
      path: filePath,
      duration_secs: 12,
      width: 1080,
      height: 1920,
    }),
  })
})

const project = { id: hostState.projects[0]?.id ?? '', dir: '/shop' }

async function open(dir = project.dir) {
  const work = await editorWork.start({ ...project, dir })
  // Also runs after a test that has called `stop` itself, so stopping twice has to do no harm.
  onTestFinished(work.stop)
  return work
}

/**
 * Gives null while nothing is saved, whatever its type says.
 */
const saved = (): EditorScene => JSON.parse(file.text ?? 'null')

// Each rename comes 700 ms after the one before and starts the pause anew. Nothing is written 700
// ms after the last one, but at 800 ms the draft is there, with the last name only.
test('a new project begins with its name and one lane, and is saved when the user pauses', async () => {
  const { actions, projectName, saveStatus } = await open()
  expect(projectName.get()).toBe(hostState.projects[0]?.name)
  for (const name of ['S', 'Sh', 'Shoes']) {
    actions.rename(name)
    await vi.advanceTimersByTimeAsync(700)
  }
  expect([file.text, saveStatus.get()]).toEqual([null, 'idle'])
  await vi.advanceTimersByTimeAsync(100)
  expect(saved()).toEqual({
    version: 1,
    projectName: 'Shoes',
    clips: [],
    assets: [],
    tracks: [
      {
        id: expect.any(String),
        kind: 'visual',
        name: 'Dòng hình 1',
        hidden: false,
        locked: false,
        muted: false,
      },
    ],
  })
  expect(file.text).not.toContain('\n')
  expect(saveStatus.get()).toBe('saved')
})

test('"saved" stands only where the disk has all that was done', async () => {
  file.text = sceneWith([clip])
  // Lets the test decide when each save is done: the text reaches `file` only when its function is
  // called.
  const finish: (() => void)[] = []
  answers['draft:save'] = ({ text }: { text: string }) =>
    new Promise<void>((resolve) => {
      finish.push(() => {
        file.text = text
        resolve()
      })
    })
  const { actions, saveStatus } = await open()
  const told: string[] = []
  const watching = saveStatus.subscribe((status) => told.push(status))
  const pause = () => vi.advanceTimersByTimeAsync(800)
  actions.edit(select, [clip.id])
  await pause()
  // The selection is not saved, so it doesn't even lead to "saving".
  expect(told).toEqual([])

  actions.rename('S')
  expect(told).toEqual(['saving'])
  await pause()
  // Comes while the first save is still under way. When that one is done the disk has only "S", so
  // the status must stay at "saving" until the second is done too.
  actions.rename('Shoes')
  finish[0]?.()
  await pause()
  expect(told).toEqual(['saving'])
  finish[1]?.()
  await pause()
  expect(told).toEqual(['saving', 'saved'])

  // The undo restores what the disk already has. The status goes through "saving" to "saved", but
  // no third save is made.
  actions.edit(deleteClips, [clip.id])
  actions.undo()
  await pause()
  expect(told.slice(2)).toEqual(['saving', 'saved'])
  expect(finish).toHaveLength(2)
  watching.unsubscribe()
})

test('what the disk has not taken is not "saved" either when the project is opened again', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  file.text = sceneWith([clip])
  const save = answers['draft:save']
  answers['draft:save'] = () => Promise.reject(new Error())
  const first = await open()
  first.actions.rename('Shoes')
  await vi.advanceTimersByTimeAsync(800)
  expect(first.saveStatus.get()).toBe('error')
  first.stop()

  // The disk still has the old name, so "Shoes" can only come from what the application has kept
  // of the failed save.
  const { projectName, saveStatus } = await open()
  await vi.advanceTimersByTimeAsync(0)
  expect([projectName.get(), saveStatus.get()]).toEqual(['Shoes', 'error'])
  // With the old answer back, `isAllSaved` tries again, and the work that is open now learns of
  // it.
  answers['draft:save'] = save
  await isAllSaved()
  expect([saved().projectName, saveStatus.get()]).toEqual(['Shoes', 'saved'])
})

test('where the folder of the project is gone, that is told, and not only that of its files', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // This path is not among the host's files, so the asset counts as gone, besides the folder that
  // the failing save reports.
  const own = { ...SAMPLE_ASSETS[0], filePath: '/shop/edited-videos/1.mp4' }
  file.text = sceneWith([clip], [own])
  const save = answers['draft:save']
  answers['draft:save'] = () =>
    Promise.reject(Object.assign(new Error(), { name: 'IoError', reason: 'PROJECT_GONE' }))
  const { document } = await open()
  await expect.poll(() => missingFolders.get()).toEqual(['/shop'])
  expect(document.get().assets[0]?.fault).toBe('FILE_GONE')
  // One save that succeeds takes the folder off the list again.
  answers['draft:save'] = save
  await isAllSaved()
  expect(missingFolders.get()).toEqual([])
})

// The answer to `editor:keep_media` never comes, so the copy is not done at any point of this
// test. The draft must therefore name the original path, or the cuts would be lost if the
// application ended now.
test('a film that is still being copied is saved with its cuts, from where it lies', async () => {
  const { actions, document, phase } = await open()
  await actions.importFiles(['/phone/film.mp4'])
  const [film] = document.get().assets
  await expect.poll(() => saved()?.assets).toMatchObject([{ filePath: '/phone/film.mp4' }])
  expect(phase.get()).toBe('settling')
  actions.edit(addAssetClip, film?.id ?? '')
  await isAllSaved() // as before anything ends
  expect(saved().clips).toMatchObject([{ assetId: film?.id, durationSec: 12 }])
  expect(saved().assets).toEqual([
    {
      id: film?.id,
      name: 'film.mp4',
      kind: 'video',
      filePath: '/phone/film.mp4',
      durationSec: 12,
      width: 1080,
      height: 1920,
    },
  ])
})

// Each entry has `saved: null`, so the host was told of all three before the first draft was
// written. The third already lies in the project's folder and is reported all the same.
test('the host knows of all files that it is to copy or hold before any of them is saved', async () => {
  const { actions } = await open()
  const [first = '', second = '', made = ''] = await actions.importFiles([
    '/phone/a.mp4',
    '/phone/b.mp4',
    '/shop/videos/1.mp4',
  ])
  await isAllSaved()
  expect(saved().assets).toHaveLength(3)
  expect(noted).toEqual([
    { assetId: first, path: '/phone/a.mp4', saved: null },
    { assetId: second, path: '/phone/b.mp4', saved: null },
    { assetId: made, path: '/shop/videos/1.mp4', saved: null },
  ])
})

// Only the first and the third are reported. The first has no held copy, and that of the third has
// 5 bytes where the file now has 7. The second has a copy of equal size. The fourth begins with
// the project's folder but leads out of it by `..`, and the fifth lies elsewhere.
test('what other tools have made is held too where an earlier version has used it or made it anew', async () => {
  const files = [
    { filePath: '/shop/videos/1.mp4' },
    { filePath: '/shop/videos/2.mp4', heldBytes: 7 },
    { filePath: '/shop/videos/3.mp4', heldBytes: 5 },
    { filePath: '/shop/../phone/a.mp4' },
    { filePath: '/phone/b.mp4' },
  ]
  for (const [index, { filePath, heldBytes }] of files.entries()) {
    hostState.files.set(filePath, { url: '', size: 7 })
    // A held copy lies in a folder named after the id of its asset, which is the index here.
    const held = `/shop/editor/media/${index}/${baseName(filePath)}`
    if (heldBytes) hostState.files.set(held, { url: '', size: heldBytes })
  }
  const assets = files.map(({ filePath }, index) => ({
    ...SAMPLE_ASSETS[0],
    id: `${index}`,
    filePath,
  }))
  file.text = JSON.stringify({ version: 1, projectName: 'Shoes', tracks: [], clips: [], assets })
  await open()
  await expect
    .poll(() => noted.map(({ path }) => path))
    .toEqual(['/shop/videos/1.mp4', '/shop/videos/3.mp4'])
})

test('a removed file is forgotten when the project is opened again, and its copy with it', async () => {
  const before = await open()
  await before.actions.importFiles(['/phone/a.mp4', '/phone/b.mp4'])
  const [gone, stays] = before.document.get().assets.map(({ id }) => id)
  before.actions.edit(removeAsset, gone ?? '')
  before.stop()
  // Until the project is opened again the removal could still be undone, so stopping must leave
  // the copy alone.
  expect(trash).not.toHaveBeenCalled()
  const { document } = await open()
  expect(document.get().assets.map(({ id }) => id)).toEqual([stays])
  // The host is told which assets stay, not which go.
  expect(trash).toHaveBeenCalledExactlyOnceWith({ projectDir: '/shop', assetIds: [stays] })
})

/** Copies all clips of a project with these files, and answers what the next one to be opened makes of them. */
async function copyFrom(paths: string[]) {
  const first = await open()
  // One clip for each path, and a text on top: two paths make three clips.
  for (const id of await first.actions.importFiles(paths)) first.actions.edit(addAssetClip, id)
  first.actions.edit(addText, 0)
  first.actions.copy(first.document.get().clips.map(({ id }) => id))
  await isAllSaved()
  first.stop()
  // Forgets the reports of this project, so that a test sees only those of the next.
  noted = []
  return first.document.get()
}

test('clips are pasted into another project with their files, once each', async () => {
  hostState.files.set('/phone/a.mp4', { url: '', size: 1 })
  const tell = vi.spyOn(toast, 'warning').mockReturnValue('')
  const { assets } = await copyFrom(['/phone/a.mp4', '/usb/b.mp4'])
  const first = file.text
  file.text = null
  const { document, actions, stop } = await open('/other')
  // Both pastes begin before either has brought its files along. Each adds its three clips, but a
  // file that the other has added by then is not added again.
  await Promise.all([actions.paste(), actions.paste()])
  const [a, b] = assets
  const added = [a, { ...b, fault: 'FILE_GONE' }]
  expect(document.get().assets).toEqual(added)
  expect(document.get().clips).toHaveLength(6)
  expect(tell).toHaveBeenCalledWith(expect.stringContaining('b.mp4'), expect.anything())
  expect(noted.slice(0, 2)).toMatchObject([{ assetId: a?.id }, { assetId: b?.id }])
  // Takes back both pastes. The files stay in the library, as bringing them along is no step.
  actions.undo()
  actions.undo()
  expect(document.get()).toMatchObject({ clips: [], assets: added })
  await isAllSaved()
  stop()

  // Back in the first project, which has these files already: its three clips and the three pasted
  // ones make six, and no asset is added.
  file.text = first
  const again = await open()
  await again.actions.paste()
  expect(again.document.get().clips).toHaveLength(6)
  expect(again.document.get().assets.map(({ id }) => id)).toEqual(assets.map(({ id }) => id))
  await isAllSaved()
})

test('a file that was removed comes back with its clips, and goes with them', async () => {
  const { actions, document } = await open()
  const [film = ''] = await actions.importFiles(['/phone/a.mp4'])
  actions.edit(addAssetClip, film)
  // Relies on a clip being selected once it has been added.
  actions.copy(document.get().selectedClipIds)
  actions.edit(removeAsset, film)
  await actions.paste()
  expect(document.get()).toMatchObject({ clips: [{ assetId: film }], removedAssetIds: [] })
  // The clips and the list of removed files are in the same snapshot, so one undo puts both back
  // as they were before the paste.
  actions.undo()
  expect(document.get()).toMatchObject({ clips: [], removedAssetIds: [film] })
  await isAllSaved()
})

/**
 * Takes anything as clips, so that a test can also write a broken draft. It has to stand above the
 * table of `test.each` below, which calls it while the tests are still being collected.
 */
const sceneWith = (clips: unknown, assets: unknown[] = []) =>
  JSON.stringify({ version: 1, projectName: '', tracks: [], clips, assets })
const clip = sampleClip('a', 0, 2)

// The clip lacks `fadeInSec` and has a `glow` that no type knows. It must come through as it is,
// neither filled up nor trimmed.
test('a file opens that lacks what is not drawn, and keeps what is not known here', async () => {
  const { fadeInSec, ...older } = clip
  file.text = sceneWith([{ ...older, glow: 1 }])
  const { document } = await open()
  expect(document.get().clips).toEqual([{ ...older, glow: 1 }])
})

// Only another version counts as newer; the rest are damaged. JSON has no `NaN` and no
// `undefined`, so the draft says null for that duration and has no `transform` at all.
test.each([
  ['{"version":2}', true],
  [sceneWith({}), false],
  [sceneWith([{ ...clip, durationSec: Number.NaN }]), false],
  [sceneWith([{ ...clip, durationSec: 1e12 }]), false],
  [sceneWith([{ ...clip, transform: undefined }]), false],
  [sceneWith([], [{ ...SAMPLE_ASSETS[0], name: null }]), false],
])('a file that says %s is left alone until the user decides', async (text, isNewer) => {
  vi.spyOn(console, 'error').mockReturnValue()
  file.text = text
  await expect(editorWork.start(project)).rejects.toMatchObject({
    name: 'editor',
    isNewer,
  })
  // A draft that can't be read must not be replaced by an empty project.
  expect(file.text).toBe(text)
})

test('the playhead stays in a video that becomes shorter, once the user has let go', async () => {
  file.text = sceneWith([clip])
  const { actions, clock } = await open()
  const lasting = (durationSec: number) => (one: typeof clip) => ({ ...one, durationSec })
  clock.seek(2)
  // The video now ends at 1, but the playhead waits at 2 until the gesture is over, as the user
  // may still drag the edge back.
  actions.editLive('trim', changeClip, clip.id, lasting(1))
  expect(clock.currentTime).toBe(2)
  actions.endGesture('trim')
  expect(clock.currentTime).toBe(1)
  actions.edit(deleteClips, [clip.id])
  expect(clock.currentTime).toBe(0)
  clock.seek(5)
  actions.edit(select, [])
  expect(clock.currentTime).toBe(5) // the user has gone there, and may paste something
})

test('what is only looked at stays as it is', async () => {
  const first = await open()
  first.actions.edit(addText, 0)
  await isAllSaved()
  first.stop()
  // Counts the saves from here on, so that those of the first opening don't matter.
  const save = vi.fn(answers['draft:save'])
  answers['draft:save'] = save
  const { document, actions } = await open()
  actions.edit(select, [document.get().clips[0]?.id ?? ''])
  await isAllSaved()
  expect(save).not.toHaveBeenCalled()
})

// The third case fails with `error: null`, so the news has to follow `success` and not whether
// there is an error.
test.each([
  ['mp4', true, 'Xuất video xong'],
  ['mp3', true, 'Xuất âm thanh xong'],
  ['mp3', false, 'Xuất âm thanh chưa được'],
] as const)('an export is told as what it is: %s, done: %s', async (format, success, text) => {
  vi.spyOn(console, 'error').mockReturnValue()
  // Answers the dialog that asks where to save, which nobody could do here.
  vi.spyOn(api.dialog, 'save').mockResolvedValue(`/shop/a.${format}`)
  answers.editor_export = ({ taskId: task_id, input: { output_path } }) => ({
    task_id,
    output_path,
    success,
    error: null,
  })
  hostState.files.set('/shop/film.mp4', { url: '', size: 1 })
  const { actions, exporting, news } = await open()
  const [film = ''] = await actions.importFiles(['/shop/film.mp4'])
  actions.edit(addAssetClip, film)
  exporting.isShown.set(true)
  await actions.exportAs(format)
  expect(news?.get()).toEqual({ text })
})
