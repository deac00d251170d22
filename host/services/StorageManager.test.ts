import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { MediaPools, PoolItem } from '../../common/pools'
import { createProject } from '../commands/projects/project'
import * as commands from '../commands/videos/estimateMaxVideos'
import { type DesktopRuntime, makeRuntime } from '../runtime'
import { StorageManager } from './StorageManager'

let folder: string
let dir: string
let runtime: DesktopRuntime
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'pools-'))
  const appDataDir = join(folder, 'data')
  runtime = makeRuntime({ appDataDir, resourcesDir: '', downloadDir: '', assetsDir: '' })
  dir = (await runtime.runPromise(createProject('Clips', folder))).dir as string
})
afterEach(async () => {
  await runtime.dispose()
  await rm(folder, { recursive: true, force: true })
})

const emptyPools: MediaPools = { vOpen: [], vBody: [], vEnd: [], aOpen: [], aBody: [], aEnd: [] }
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
  const saves = Array.from({ length: 20 }, (_, index) => ({
    ...emptyPools,
    vOpen: Array(20 - index).fill(item(`${index}`, {})),
  }))
  await Promise.all(saves.map((pools) => runtime.runPromise(commands.savePools(dir, pools))))
  expect(await runtime.runPromise(commands.loadPools(dir))).toEqual(saves.at(-1))
  expect((await readdir(dir)).filter((name) => name.startsWith('media'))).toEqual([
    'media-pool.json',
  ])
})

test('a failed save is reported to its caller and does not hold up the next', async () => {
  const save = () => runtime.runPromise(commands.savePools(dir, emptyPools))
  await rm(dir, { recursive: true })
  await expect(Promise.all([save(), save()])).rejects.toMatchObject({ _tag: 'IoError' })
  await mkdir(dir)
  await save()
})

test('saves in the folders of projects alone', async () => {
  const { savePools, saveWorkflowState, clearWorkflowState, saveDraft } = commands
  const state = await runtime.runPromise(commands.loadWorkflowState(dir))
  for (const elsewhere of ['', folder]) {
    const saves = [
      savePools(elsewhere, emptyPools),
      saveWorkflowState(elsewhere, state),
      clearWorkflowState(elsewhere),
    ]
    for (const save of saves) {
      await expect(runtime.runPromise(save)).rejects.toMatchObject({ _tag: 'InvalidInputError' })
    }
    await runtime.runPromise(saveDraft(elsewhere, 'scene', 'text'))
  }
  expect((await readdir(folder)).sort()).toEqual(['Clips', 'data'])

  await runtime.runPromise(saveDraft(dir, 'scene', 'text'))
  expect(await runtime.runPromise(commands.loadDraft(dir, 'scene'))).toBe('text')
})

test('tells the clips ready for cutting from those that will be', async () => {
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
  await runtime.runPromise(commands.savePools(dir, pools))
  const ready = {
    id: 'ready',
    fileName: 'ready.mov',
    duration: 0,
    normalizedPath: '/normalized/ready.mp4',
  }
  const waiting = {
    id: 'waiting',
    fileName: 'waiting.mov',
    duration: 3,
    normalizedPath: '/clips/waiting.mov',
  }

  expect(await runtime.runPromise(commands.getNormalizedItems(dir))).toEqual({
    ...emptyPools,
    vOpen: [ready],
  })
  const estimatable = StorageManager.use((storage) => storage.getEstimatableItems(dir))
  expect(await runtime.runPromise(estimatable)).toEqual({ ...emptyPools, vOpen: [ready, waiting] })
})

test('answers for missing and for damaged files', async () => {
  const idle = {
    stage: 'idle',
    timestamp: 0,
    tolerance: 2,
    totalRequestedCount: 0,
    completedCount: 0,
  }
  const { loadPools, getNormalizedItems, loadWorkflowState, clearWorkflowState } = commands

  expect(await runtime.runPromise(loadPools(dir))).toBeNull()
  expect(await runtime.runPromise(getNormalizedItems(dir))).toEqual(emptyPools)
  expect(await runtime.runPromise(loadWorkflowState(dir))).toMatchObject(idle)

  await writeFile(join(dir, 'media-pool.json'), '{"vOpen":')
  await writeFile(join(dir, 'workflow.json'), '')
  expect(await runtime.runPromise(loadPools(dir))).toBeNull()
  await expect(runtime.runPromise(getNormalizedItems(dir))).rejects.toMatchObject({
    _tag: 'IoError',
  })
  expect(await runtime.runPromise(loadWorkflowState(dir))).toMatchObject(idle)

  const clear = clearWorkflowState(dir)
  const read = () => readFile(join(dir, 'workflow.json'), 'utf8')
  await runtime.runPromise(clear)
  const first = await read()
  await runtime.runPromise(clear)
  expect(JSON.parse(first)).toMatchObject(idle)
  expect(await read()).not.toBe(first)
})
