/*
 * Tests the project and video rows together with the storage behind them, on real files in a
 * temporary folder. Every test starts with a runtime and a project of its own; it saves through
 * the rows, then reads back through the rows, through StorageManager or straight from the disk.
 * The tests cover the order of overlapping saves, moved projects, refused folders, the choice of
 * usable clips, and missing or damaged files.
 */
import { mkdir, mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { MediaPools, PoolItem } from '../../../common/videos'
import { type DesktopRuntime, makeRuntime } from '../../runtime'
import { projectRows } from '../projects/rows'
import type { Host } from '../room'
import { generateComboSpecs } from './combo'
import { videoRows } from './rows'
import { StorageManager } from './StorageManager'

let folder: string
/**
 * The project's folder. The test that moves the project sets it anew, and getNormalizedItems reads
 * it at each call, so it follows the move.
 */
let dir: string
let runtime: DesktopRuntime
let rows: ReturnType<typeof projectRows> & ReturnType<typeof videoRows>
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'pools-'))
  const appDataDir = join(folder, 'data')
  const folders = { appDataDir, resourcesDir: '', downloadDir: '', assetsDir: '' }
  runtime = makeRuntime(folders)
  const { runPromise: run } = runtime
  // Stands in for the app's host with the few members these tests use; the cast hides the others
  // from the type check. Both runners are the same here, so the tests can't tell which of them a
  // row uses.
  const host = {
    runForPage: run,
    runToEnd: run,
    folders,
    // Progress goes nowhere: every channel gets a function that drops its messages.
    sender: () => () => {},
  } as unknown as Host
  rows = { ...projectRows(host), ...videoRows(host) }
  dir = (await rows.create_project({ name: 'Clips', parentPath: folder })).dir as string
})
afterEach(async () => {
  // The runtime is disposed of first, so that its services are not still at work in the folder
  // when it is removed.
  await runtime.dispose()
  await rm(folder, { recursive: true, force: true })
})

/**
 * Asks StorageManager directly, past the row get_normalized_items, which would also begin a new
 * trace.
 */
const getNormalizedItems = () =>
  runtime.runPromise(StorageManager.use((storage) => storage.getNormalizedItems(dir)))

const emptyPools: MediaPools = { vOpen: [], vBody: [], vEnd: [], aOpen: [], aBody: [], aEnd: [] }
/**
 * By default a clip that is ready for cutting: selected, normalized and of known length. A field
 * passed as undefined takes its default away.
 */
const item = (id: string, fields: Partial<PoolItem>): PoolItem => ({
  id,
  originalPath: `/clips/${id}.mov`,
  fileName: `${id}.mov`,
  previewUrl: '',
  isSelected: true,
  normalizeStatus: 'done',
  duration: 3,
  normalizedPath: `/normalized/${id}.mp4`,
  ...fields,
})

test('of the saves of one file the last lands last, however many overlap', async () => {
  // The first save holds 20 items and the last only one. If writes could overtake each other, a
  // long early one might land after the short last one, or leave its tail behind it.
  const saves = Array.from({ length: 20 }, (_, index) => ({
    ...emptyPools,
    vOpen: Array(20 - index).fill(item(`${index}`, {})),
  }))
  await Promise.all(saves.map((pools) => rows.save_pools({ storageDir: dir, pools })))
  expect(await rows.load_pools({ storageDir: dir })).toEqual(saves.at(-1))
  // The saves must leave no other file whose name starts with "media" beside the finished one.
  expect((await readdir(dir)).filter((name) => name.startsWith('media'))).toEqual([
    'media-pool.json',
  ])
})

test('whoever reads sees all that was to be saved before', async () => {
  const pools = { ...emptyPools, vOpen: [item('new', {})] }
  const projectDir = dir
  for (let round = 0; round < 10; round++) {
    // None of the three saves is awaited, so the reads below are asked for while these may still
    // be under way. The empty pools go first: a read that came too early would show them, or the
    // draft of the round before.
    rows.save_pools({ storageDir: dir, pools: emptyPools })
    rows.save_pools({ storageDir: dir, pools })
    rows['draft:save']({ projectDir, name: 'title', text: `${round}` })
    const [loaded, clips, draft] = await Promise.all([
      rows.load_pools({ storageDir: dir }),
      getNormalizedItems(),
      rows['draft:load']({ projectDir, name: 'title' }),
    ])
    expect([loaded, clips.vOpen.length, draft]).toEqual([pools, 1, `${round}`])
  }
})

test('videos stay known when their clips move with the project', async () => {
  // The clips lie inside the project's folder, so their stored paths are out of date as soon as it
  // is renamed.
  const clips = ['a', 'b', 'c'].map((id) => item(id, { originalPath: join(dir, `${id}.mov`) }))
  const pools = { ...emptyPools, vOpen: clips, vBody: clips, vEnd: clips }
  await rows.save_pools({ storageDir: dir, pools })
  const madeVideos = async () => {
    const { specs } = generateComboSpecs(await getNormalizedItems(), 3, 2)
    return specs.map(({ signature }) => signature)
  }
  const made = await madeVideos()
  // Two moves, since the second starts from paths that the first has already changed.
  for (const place of ['Old clips', 'Older clips']) {
    await rename(dir, join(folder, place))
    dir = join(folder, place)
    // Taking up the project at its new place must bring the stored paths along, as the next check
    // shows.
    await rows.take_up_project({ dir })
    expect((await getNormalizedItems()).vOpen[0]?.originalPath).toBe(join(dir, 'a.mov'))
    // The signatures must not depend on where the project lies, or videos already made would look
    // new after a move.
    expect(await madeVideos()).toEqual(made)
  }
})

test('a failed save is reported to its caller and does not hold up the next', async () => {
  const save = () => rows.save_pools({ storageDir: dir, pools: emptyPools })
  // Without its folder a save can't be written. Both calls are made at once, and each must get the
  // error itself.
  await rm(dir, { recursive: true })
  const failed = { status: 'rejected', reason: { _tag: 'IoError' } }
  expect(await Promise.allSettled([save(), save()])).toMatchObject([failed, failed])
  await mkdir(dir)
  await save()
})

test('saves in the folders of projects alone', async () => {
  // Loaded from a real project, so the state itself is valid and only the folder can be the reason
  // for the refusal.
  const state = await rows.load_workflow_state({ storageDir: dir })
  // Neither an empty path nor the folder around the project is a project.
  for (const elsewhere of ['', folder]) {
    const saves = [
      rows.save_pools({ storageDir: elsewhere, pools: emptyPools }),
      rows.save_workflow_state({ storageDir: elsewhere, state }),
      rows.clear_workflow_state({ storageDir: elsewhere }),
    ]
    const refused = { status: 'rejected', reason: { _tag: 'InvalidInputError' } }
    expect(await Promise.allSettled(saves)).toMatchObject([refused, refused, refused])
    // Unlike the saves above, a draft for such a folder does not reject. The listing below shows
    // that it leaves nothing beside the project either.
    await rows['draft:save']({ projectDir: elsewhere, name: 'scene', text: 'text' })
  }
  expect((await readdir(folder)).sort()).toEqual(['Clips', 'data'])

  await rows['draft:save']({ projectDir: dir, name: 'scene', text: 'text' })
  expect(await rows['draft:load']({ projectDir: dir, name: 'scene' })).toBe('text')
})

test('tells the clips ready for cutting from those that will be', async () => {
  // Each clip but the first departs from a ready one in a single respect. The ready one has length
  // 0, which must count as known, while an undefined length does not.
  const pools = {
    ...emptyPools,
    vOpen: [
      item('ready', { duration: 0 }),
      item('waiting', { normalizeStatus: 'pending', normalizedPath: undefined }),
      item('failed', { normalizeStatus: 'error' }),
      item('unselected', { isSelected: false }),
      item('unprobed', { duration: undefined }),
    ],
  }
  await rows.save_pools({ storageDir: dir, pools })
  const ready = {
    id: 'ready',
    originalPath: '/clips/ready.mov',
    fileName: 'ready.mov',
    duration: 0,
    normalizedPath: '/normalized/ready.mp4',
  }
  // A clip still to be normalized counts for the estimate only, with its original file in place of
  // the normalized one.
  const waiting = {
    id: 'waiting',
    originalPath: '/clips/waiting.mov',
    fileName: 'waiting.mov',
    duration: 3,
    normalizedPath: '/clips/waiting.mov',
  }

  expect(await getNormalizedItems()).toEqual({
    ...emptyPools,
    vOpen: [ready],
  })
  const estimatable = StorageManager.use((storage) => storage.getEstimatableItems(dir))
  expect(await runtime.runPromise(estimatable)).toEqual({ ...emptyPools, vOpen: [ready, waiting] })
})

test('pools that can not be read are not taken for none', async () => {
  // A folder under the file's name makes reading fail in another way than a missing file, which
  // would answer null.
  await mkdir(join(dir, 'media-pool.json'))
  await expect(rows.load_pools({ storageDir: dir })).rejects.toMatchObject({ _tag: 'IoError' })
})

test('answers for missing and for damaged files', async () => {
  const idle = {
    stage: 'idle',
    timestamp: 0,
    tolerance: 2,
    totalRequestedCount: 0,
    completedCount: 0,
  }
  expect(await rows.load_pools({ storageDir: dir })).toBeNull()
  expect(await getNormalizedItems()).toEqual(emptyPools)
  expect(await rows.load_workflow_state({ storageDir: dir })).toMatchObject(idle)

  // JSON that breaks off, as after an interrupted write.
  await writeFile(join(dir, 'media-pool.json'), '{"vOpen":')
  await writeFile(join(dir, 'workflow.json'), '')
  await expect(rows.load_pools({ storageDir: dir })).rejects.toMatchObject({ _tag: 'IoError' })
  // The failed load must leave the damaged file as it was, so its content is not lost.
  expect(await readFile(join(dir, 'media-pool.json'), 'utf8')).toBe('{"vOpen":')
  await expect(getNormalizedItems()).rejects.toMatchObject({
    _tag: 'IoError',
  })
  // An unreadable workflow state counts as idle, whereas unreadable pools are an error.
  expect(await rows.load_workflow_state({ storageDir: dir })).toMatchObject(idle)

  const clear = () => rows.clear_workflow_state({ storageDir: dir })
  const read = () => readFile(join(dir, 'workflow.json'), 'utf8')
  await clear()
  const first = await read()
  await clear()
  expect(JSON.parse(first)).toMatchObject(idle)
  // Two clears must leave different texts, so something in the file has to change from one to the
  // next.
  expect(await read()).not.toBe(first)
})
