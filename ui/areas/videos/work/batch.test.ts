/*
 * Tests the video workflow from opening a project to finished videos, against a fake host. A test
 * sends events to the real actors, the host answers from a table by channel, and the requests are
 * recorded, so that a test can check what was asked and in which order. Clip lengths are coded in
 * file names. To reach a certain moment, a test holds an answer back, acts, and lets it go. The
 * table is restored before each test.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { ChannelName } from '../../../../common/channels'
import type { FileProblem, TaskResult } from '../../../../common/media'
import type {
  BatchSettings,
  ClipSet,
  NormalizeItem,
  PoolItem,
  PoolKey,
  StopReason,
} from '../../../../common/videos'
import { playedFile } from '../../../media/mediaFiles'
import { hearMade, tellDeleted, tellMade } from '../../../project/madeFiles'
import { signIn } from '../../../testing/signIn'
import { newPoolItems } from './pools'
import { videoWork } from './videoWork'

/** A host whose clips are as long as their names say, in seconds. */
const answers = {
  get_project_dir: (): string => '/shop',
  load_pools: (): object | null => null,
  'draft:load': (_: { name: string }): string | null => null,
  // '/15 body' loses its slash and parses to 15; '/text' has no number and gives 0. A name ending
  // in 'voice' has no picture, and one ending in 'gone' can't be read.
  probe_media: async ({ filePath }: { filePath: string }) => {
    if (filePath.endsWith('gone')) throw new Error('No such file')
    return {
      duration_secs: Number.parseFloat(filePath.slice(1)) || 0,
      video_codec: filePath.endsWith('voice') ? null : 'h264',
      audio_codec: 'aac',
    }
  },
  normalize_batch: async ({ input }: { input: { items: NormalizeItem[] } }) =>
    input.items.map((item) => result(item.id, item.output_path)),
  estimate_max_videos: async () => ({ max_video: 7, stop_reason: null as StopReason | null }),
  /** Takes the last clip of each section, and plays it as the `playedSecs` say. */
  generate_combo_specs: async ({ count, clips }: { count: number; clips: ClipSet }) => {
    // Taking the last clip makes the choice predictable: what a test adds to a section last is
    // what gets chosen, until it fails and is no longer offered. Then the one before it is chosen.
    const sections = [clips.vOpen, clips.vBody, clips.vEnd]
    const video_segments = sections.map((section) => section.at(-1)?.normalizedPath)
    const segments = { video_segments, audio_segments: [] }
    return {
      specs: Array.from({ length: count }, (_, index) => ({ id: `${index + 1}`, ...segments })),
      voice_combo_count: 0,
      played_secs: Object.fromEntries(
        video_segments.map((path, index) => [path, playedSecs[index] ?? null]),
      ),
    }
  },
  'drive:source_key': () => new Promise(() => {}),
  generate_batch: async ({ specs }: { specs: { id: string }[] }) =>
    specs.map(({ id }) => result(id, `/shop/videos/${id}.mp4`)),
}
/** Of the opening, the body and the ending; all of a clip without a number. */
let playedSecs: (number | null)[] = []
const result = (task_id: string, output_path: string): TaskResult => ({
  task_id,
  output_path,
  success: true,
  error: null,
})
const failed = (task_id: string, problem?: FileProblem): TaskResult => ({
  task_id,
  output_path: '',
  success: false,
  error: 'FfmpegError: broken',
  problem,
})

/**
 * A copy, so that a test can replace answers here while the originals remain for restoring. Tests
 * change this object in place, as the fake api looks each channel up in it at the time of the
 * request.
 */
const host = { ...answers }
const requests = vi.fn()
const handlers = new Map<string, (payload: unknown) => void>()

beforeEach(() => {
  Object.assign(host, answers)
  playedSecs = []
  requests.mockClear()
  vi.stubGlobal('api', {
    async invoke(channel: ChannelName, args: never) {
      requests(channel, args)
      return (host as Record<string, (args: never) => unknown>)[channel]?.(args)
    },
    on(channel: string, handler: (payload: unknown) => void) {
      handlers.set(channel, handler)
      return () => handlers.delete(channel)
    },
    fs: {
      // Finished videos go up to 12, and the .tmp file with 70 doesn't count, so the next batch
      // has to start at 13.
      readdir: async () => ['video_3.mp4', 'video_12.mp4', 'video_70.mp4.tmp', 'clip.mp4'],
      stat: async () => ({ size: 1_048_576, mtime: 1 }),
      exists: async (path: string) => !path.endsWith('gone'),
    },
    path: { join: (...parts: string[]) => parts.join('/') },
  })
})

/** What was asked of the host on one of its channels. */
const asked = (channel: ChannelName) =>
  requests.mock.calls.filter(([name]) => name === channel).map(([, args]) => args)

async function openProject() {
  const { mediaPoolRef, batchRef, stop } = await videoWork.start({ id: 'p', dir: '/shop' })
  return {
    close: stop,
    add: (key: PoolKey, ...paths: string[]) =>
      mediaPoolRef.send({ type: 'ADD_TO_POOL', key, paths }),
    /** Removes all of a pool. */
    remove(key: PoolKey) {
      const ids = mediaPoolRef.getSnapshot().context.pools[key].map(({ id }) => id)
      mediaPoolRef.send({ type: 'REMOVE_FROM_POOL', key, ids })
    },
    /** The items by name. */
    items: () =>
      Object.fromEntries(
        Object.values(mediaPoolRef.getSnapshot().context.pools)
          .flat()
          .map((item) => [item.fileName, item]),
      ) as Record<string, PoolItem>,
    startOver() {
      mediaPoolRef.send({ type: 'RESET_POOLS' })
      batchRef.send({ type: 'START_OVER' })
    },
    send: batchRef.send,
    batch: () => batchRef.getSnapshot().context,
    state: () => batchRef.getSnapshot().value.run,
  }
}

/** With a clip in each of the sections. */
async function openFilledProject() {
  const project = await openProject()
  project.add('vOpen', '/5 open')
  project.add('vBody', '/15 body')
  project.add('vEnd', '/5 end')
  // Waits for the host's estimate of 7, so that a test starts with measured clips and a settled
  // count.
  await expect.poll(() => project.batch().maxOutputCount).toBe(7)
  return project
}

test('nothing is made where the folder of the project is gone', async () => {
  const { send, batch, state } = await openFilledProject()
  // The folder vanishes after the clips were measured, so the batch itself has to look again,
  // before it spends time on normalising.
  vi.spyOn(api.fs, 'exists').mockResolvedValue(false)
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(state).toBe('error')
  expect(batch().batchError?.problem).toBe('PROJECT_GONE')
  expect(asked('normalize_batch')).toEqual([])
})

test('clips are measured, normalised and put together, and wait again for the next batch', async () => {
  const { add, items, send, batch, state } = await openFilledProject()
  // Only '/9 late' is usable: the others are too short at 0.4 seconds, have no length, or have no
  // picture. They must be left out of the plan without stopping the batch.
  add('vBody', '/0.4 short', '/text', '/5 voice', '/9 late')
  send({ type: 'GENERATE', count: 2 })
  expect(asked('generate_combo_specs')).toEqual([]) // the new clips aren't measured yet
  await expect.poll(state).toBe('complete')

  const [request] = asked('generate_combo_specs')
  expect(request).toMatchObject({ count: 2, outputStartIndex: 13 })
  expect(request.clips.vBody.map(({ fileName }: PoolItem) => fileName)).toEqual([
    '15 body',
    '9 late',
  ])
  expect(normalized()).toEqual([['/5 open', '/9 late', '/5 end']])
  expect(asked('generate_batch')).toMatchObject([{ outputDir: '/shop/videos', voiceAudio: false }])
  expect(batch().completedCount).toBe(2)
  // Requests that carry a name are listed by it, so that saving 'batch-outputs' can be told from
  // other saves. It has to come before rendering starts.
  const steps = requests.mock.calls.map(([channel, { name }]) => name ?? channel)
  expect(steps).toContain('batch-outputs')
  expect(steps.indexOf('batch-outputs')).toBeLessThan(steps.indexOf('generate_batch'))
  expect(asked('save_workflow_state').map(({ state }) => state)).toMatchObject([
    { stage: 'processing', totalRequestedCount: 2, completedCount: 0 },
    { stage: 'complete', totalRequestedCount: 2, completedCount: 2 },
  ])

  await expect.poll(() => asked('cleanup_normalized_files')).toHaveLength(1)
  // The third entry is the error, or else the path of the copy. Undefined thus shows that the
  // copies are forgotten once they have been cleaned up, and that the clips count as not
  // normalised.
  const statuses = Object.values(items()).map((item) => [
    item.fileName,
    item.normalizeStatus,
    item.normalizeError ?? item.normalizedPath,
  ])
  expect(statuses).toEqual([
    ['5 open', 'pending', undefined],
    ['15 body', 'pending', undefined],
    ['0.4 short', 'error', 'TOO_SHORT'],
    ['text', 'error', 'PROBE_FAILED'],
    ['5 voice', 'error', 'NO_PICTURE'],
    ['9 late', 'pending', undefined],
    ['5 end', 'pending', undefined],
  ])
  expect(asked('save_pools').at(-1).pools.vBody).toEqual([
    items()['15 body'],
    items()['0.4 short'],
    items().text,
    items()['5 voice'],
    items()['9 late'],
  ])

  send({ type: 'GENERATE', count: 1 })
  await expect.poll(() => asked('generate_batch')).toHaveLength(2)
})

/** The files of each run. */
const normalized = () =>
  asked('normalize_batch').map(({ input }) =>
    input.items.map(({ input_path }: NormalizeItem) => input_path),
  )

test('where a chosen clip fails, others are chosen, and what is normalised stays so', async () => {
  const { add, items, send, state } = await openFilledProject()
  add('vBody', '/9 broken')
  answersWith({
    normalize_batch: async ({ input }) =>
      input.items.map(({ id, input_path, output_path }) =>
        input_path === '/9 broken' ? failed(id) : result(id, output_path),
      ),
  })
  send({ type: 'GENERATE', count: 1 })
  await expect.poll(state).toBe('complete')
  // The first plan takes '/9 broken', the last body clip. When it fails, the second plan falls
  // back to '/15 body', and only that one is normalised, as the opening and the ending are done
  // already.
  expect(normalized()).toEqual([['/5 open', '/9 broken', '/5 end'], ['/15 body']])
  const [{ specs }] = asked('generate_batch')
  expect(specs[0].video_segments[1]).toBe(`/shop/normalized/video/${items()['15 body']?.id}.mp4`)
})

test('clips may come and go while others are normalised', async () => {
  const { add, remove, send, state } = await openFilledProject()
  const finish = holdBack('normalize_batch')
  send({ type: 'GENERATE', count: 1 })
  await expect.poll(() => asked('normalize_batch')).toHaveLength(1)
  // The body clip goes while its copy is being made, so the result has no place any more. The
  // first finish releases that run; the second releases the one for '/9 late', which the new plan
  // needs.
  remove('vBody')
  add('vBody', '/9 late')
  finish()
  await expect.poll(() => asked('normalize_batch')).toHaveLength(2)
  finish()
  await expect.poll(state).toBe('complete')
  expect(normalized()).toEqual([['/5 open', '/15 body', '/5 end'], ['/9 late']])
})

/** Lets the host answer this request only when the returned function is called. */
function holdBack(
  channel: 'normalize_batch' | 'generate_combo_specs' | 'generate_batch',
  answer = answers[channel] as (args: never) => Promise<unknown>,
) {
  let finish = () => {}
  Object.assign(host, {
    [channel]: async (args: never) => {
      await new Promise<void>((resolve) => {
        finish = resolve
      })
      return answer(args)
    },
  })
  // Reads finish at the time of the call, since each held request puts its own resolver there. It
  // releases the latest request, and needs to be called once for each.
  return () => finish()
}

const rejects = async () => {
  throw new Error('no')
}

// Each row breaks one answer: by an error, by an empty result or by a failed task. The message
// depends on the step, and empty results are failures too, with a message of their own where no
// combinations came back.
test.each([
  [{ normalize_batch: rejects }, 'normalizedItemsFailed'],
  [{ normalize_batch: async () => [] }, 'normalizedItemsFailed'],
  [{ generate_combo_specs: rejects }, 'comboGenerationFailed'],
  [{ generate_combo_specs: async () => ({ specs: [] }) }, 'noCombinations'],
  [{ generate_batch: rejects }, 'batchGenerationFailed'],
  [{ generate_batch: async () => [] }, 'batchGenerationFailed'],
  [{ generate_batch: async () => [failed('1')] }, 'allFailed'],
])('a batch that comes to nothing says why, and the next one starts: %o', async (failure, key) => {
  const { send, state, batch } = await openFilledProject()
  Object.assign(host, failure)
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(state).toBe('error')
  expect(batch().batchError?.key).toBe(`batchError.${key}`)
  expect(asked('save_workflow_state').at(-1).state).toMatchObject({
    stage: 'error',
    lastError: `batchError.${key}`,
  })
  // Planning anew must not go round in circles: with nothing normalised, there is no second
  // attempt.
  expect(asked('normalize_batch').length).toBeLessThan(2)

  Object.assign(host, answers)
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(state).toBe('complete')
})

test('videos that failed are counted beside those that were made', async () => {
  const { send, state, batch } = await openFilledProject()
  // One of two is made, so the batch ends as complete and the error sits beside the result. When
  // none is made, as in the 'allFailed' row above, it ends in error.
  answersWith({ generate_batch: async () => [result('1', '/1.mp4'), failed('2', 'DISK_FULL')] })
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(state).toBe('complete')
  expect(batch().completedCount).toBe(1)
  expect(batch().batchError).toEqual({
    key: 'batchError.partialFail',
    params: { failed: 1, total: 2 },
    problem: 'DISK_FULL',
  })
})

test('a clip that can not be used says why; no clip is to blame for a full disk', async () => {
  const { items, send, state, batch } = await openFilledProject()
  answersWith({
    // By index the opening fails as DAMAGED, the body as DISK_FULL and the ending without a named
    // problem. Only the damaged clip is marked; the full disk is reported for the batch, and the
    // other two can be tried again.
    normalize_batch: async ({ input: { items } }) =>
      items.map(({ id }, index) => failed(id, (['DAMAGED', 'DISK_FULL'] as const)[index])),
  })
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(state).toBe('error')
  expect(batch().batchError).toEqual({
    key: 'batchError.normalizedItemsFailed',
    problem: 'DISK_FULL',
  })
  expect(items()['5 open']).toMatchObject({ normalizeStatus: 'error', normalizeError: 'DAMAGED' })
  expect(items()['15 body']).toMatchObject({ normalizeStatus: 'pending' })
  expect(items()['5 end']).toMatchObject({ normalizeStatus: 'pending' })
})

test.each([
  ['all', null],
  ['its beginning', 12],
])('where %s of a clip is needed and not there, videos are planned anew', async (_, secs) => {
  const { send } = await openFilledProject()
  // The second value is for the body. Its copy turns out 9.5 seconds long instead of 15, which is
  // too short both for all of it and for its first 12 seconds, so the second plan must reckon with
  // 9.5. The 0.1 seconds that the other copies gain change nothing: the opening stays at 5.
  playedSecs = [null, secs]
  const replaced = 9.5
  answersWith({
    normalize_batch: async ({ input: { items } }) =>
      items.map(({ id, input_path, output_path }) => {
        const secs = Number.parseFloat(input_path.slice(1))
        return { ...result(id, output_path), duration_secs: secs === 15 ? replaced : secs + 0.1 }
      }),
  })
  send({ type: 'GENERATE', count: 1 })
  await expect.poll(() => asked('generate_combo_specs')).toHaveLength(2)
  const { clips } = asked('generate_combo_specs')[1]
  expect([clips.vOpen[0].duration, clips.vBody[0].duration]).toEqual([5, replaced])
})

test('of a clip only what the videos play is encoded, and more as soon as they need it', async () => {
  const { add, send, items, state } = await openProject()
  add('vOpen', '/60 twice')
  add('vBody', '/60 twice', '/9 broken')
  add('vEnd', '/5 end')
  answersWith({
    normalize_batch: async ({ input }) => {
      playedSecs = [3, 15] // of the clips that are chosen next
      // A copy may come out a little shorter than asked, here 2.98 for 3, without a new plan being
      // made for it.
      return input.items.map(({ id, input_path, output_path, needed_secs }) =>
        input_path === '/9 broken'
          ? failed(id)
          : { ...result(id, output_path), duration_secs: needed_secs && needed_secs - 0.02 },
      )
    },
  })
  playedSecs = [3, 4]
  const finish = holdBack('generate_batch')
  send({ type: 'GENERATE', count: 1 })
  await expect.poll(() => asked('generate_batch')).toHaveLength(1)

  const needs = asked('normalize_batch').map(({ input }) =>
    input.items.map(({ input_path, needed_secs }: NormalizeItem) => [input_path, needed_secs]),
  )
  // The first plan plays 3 seconds of the opening and 4 of '/9 broken'; the ending has no number
  // and is encoded whole. After the failure the body is '/60 twice' with 15 seconds, more than a
  // copy of 3 holds. Both items of that file are then asked for 15, though the opening itself
  // plays 3.
  expect(needs).toEqual([
    [
      ['/60 twice', 3],
      ['/9 broken', 4],
      ['/5 end', undefined],
    ],
    [
      ['/60 twice', 15],
      ['/60 twice', 15],
    ],
  ])
  const { '60 twice': part, '5 end': whole } = items()
  // A copy that holds a part can't stand for the clip in the preview, so the original is played; a
  // whole copy can, and is. The length stays at 60 for the same reason: it describes the file, not
  // the copy.
  expect(part).toMatchObject({ duration: 60, normalizeStatus: 'done' })
  expect(part && playedFile(part).path).toBe('/60 twice')
  expect(whole && playedFile(whole).path).toBe(whole?.normalizedPath)

  finish()
  await expect.poll(state).toBe('complete')
  expect(items()['60 twice']).toEqual({
    ...newPoolItems(['/60 twice'])[0],
    id: part?.id,
    duration: 60,
    fileState: '1048576 1',
  })
})

test('with audio in some sections only, nothing is made', async () => {
  const { add, send, batch, state } = await openFilledProject()
  add('aOpen', '/5 voice')
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(state).toBe('error')
  expect(batch().batchError?.key).toBe('batchError.missingAudio')
  expect(asked('generate_combo_specs')).toEqual([])
})

test('a batch can be cancelled at any time, and keeps what is finished and tells of it', async () => {
  const made = vi.fn()
  onTestFinished(hearMade(made))
  const { items, send, batch, state } = await openFilledProject()

  const finishNormalizing = holdBack('normalize_batch')
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(() => asked('normalize_batch')).toHaveLength(1)
  send({ type: 'CANCEL_BATCH' })
  // No video has been begun, so cancelling returns to idle at once, though the host hasn't
  // answered yet. The clips go back to pending for the next batch.
  expect(state()).toBe('idle')
  const [{ batchId: runId }] = asked('normalize_batch')
  expect(asked('cancel_task')).toEqual([{ taskId: `normalize-batch-${runId}` }])
  expect(items()['15 body']?.normalizeStatus).toBe('pending')
  finishNormalizing()
  answersWith({ normalize_batch: answers.normalize_batch })

  const finishPlanning = holdBack('generate_combo_specs')
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(() => asked('generate_combo_specs')).toHaveLength(1)
  send({ type: 'CANCEL_BATCH' })
  finishPlanning()
  expect(state()).toBe('idle')
  expect(asked('generate_batch')).toEqual([])

  const finishRendering = holdBack('generate_batch')
  answersWith({ generate_combo_specs: answers.generate_combo_specs })
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(() => asked('generate_batch')).toHaveLength(1)
  const [{ batchId }] = asked('generate_batch')
  report(batchId, 1)
  send({ type: 'CANCEL_BATCH' })
  // Progress that arrives after the cancelling is ignored, so the count stays at 1. The answer to
  // the rendering request then tells of both videos, and it decides the final count of 2.
  report(batchId, 2)
  expect(asked('cancel_batch')).toEqual([{ batchId }])
  expect(batch().completedCount).toBe(1)
  finishRendering()
  await expect.poll(state).toBe('cancelled')
  expect(batch().completedCount).toBe(2)
  expect(made).toHaveBeenCalledExactlyOnceWith(['/shop/videos/1.mp4', '/shop/videos/2.mp4'])
})

test('a cancelled run ends before anything else begins, and is no failure of the next', async () => {
  const { send, startOver, add, state } = await openFilledProject()
  const finish = holdBack('normalize_batch', async ({ input }: { input: { items: PoolItem[] } }) =>
    input.items.map(({ id }) => failed(id, 'DISK_FULL')),
  )
  send({ type: 'GENERATE', count: 1 })
  await expect.poll(() => asked('normalize_batch')).toHaveLength(1)
  send({ type: 'CANCEL_BATCH' })
  startOver()
  for (const key of ['vOpen', 'vBody', 'vEnd'] as const) add(key, '/5 next')
  // The old run may still be writing its copies, so cleaning up waits although the pools were
  // emptied.
  expect(asked('cleanup_normalized_files')).toEqual([])
  send({ type: 'GENERATE', count: 1 })
  // Set before the old run is released, as the next run's request comes after it and would
  // otherwise be held as well. The held request keeps its own answer, the full disk, which must
  // not end the new batch in error.
  answersWith({ normalize_batch: answers.normalize_batch })
  finish()
  await expect.poll(state).toBe('complete')
  expect(normalized()[1]).toEqual(['/5 next', '/5 next', '/5 next'])
})

const answersWith = (change: Partial<typeof answers>) => Object.assign(host, change)

/**
 * Plays the host's progress event for a batch of 2 through the handler that the workflow
 * registered.
 */
const report = (batch_id: string, completed: number) =>
  handlers.get('ffmpeg:batch-progress')?.({ batch_id, completed, total: 2 })

test('what the videos are made of stays until they are done, also when it is removed', async () => {
  const { send, remove, state } = await openFilledProject()
  const finish = holdBack('generate_batch')
  send({ type: 'GENERATE', count: 1 })
  await expect.poll(() => asked('generate_batch')).toHaveLength(1)
  // The pools are empty after this, but the videos are still being made from the copies, so these
  // may be cleaned up only after the batch.
  for (const key of ['vOpen', 'vBody', 'vEnd'] as const) remove(key)
  expect(asked('cleanup_normalized_files')).toEqual([])
  finish()
  await expect.poll(state).toBe('complete')
  expect(asked('cleanup_normalized_files')).toHaveLength(1)
})

test('closing the project ends its batch, and counts it as abandoned', async () => {
  const { state } = await signIn()
  const { send, close } = await openFilledProject()
  holdBack('generate_batch')
  send({ type: 'GENERATE', count: 2 })
  await expect.poll(() => asked('generate_batch')).toHaveLength(1)
  close()
  const [{ batchId }] = asked('generate_batch')
  expect(asked('cancel_batch')).toEqual([{ batchId }])
  await expect
    .poll(() => state.telemetryEvents.map(({ event }) => event))
    .toEqual(['video_started', 'video_abandoned'])
})

test('the estimate follows clips and settings, and only lowers the number of videos', async () => {
  const { add, send, batch } = await openFilledProject()
  // The default of 10 was lowered to the estimate of 7. The estimate of 20 below must not raise it
  // again.
  expect(batch().count).toBe(7)
  const before = asked('estimate_max_videos').length
  answersWith({ estimate_max_videos: async () => ({ max_video: 20, stop_reason: null }) })
  // Keeping the audio has no part in the estimate; of these two changes only the tolerance leads
  // to a new one, as the single request checked below shows.
  send({ type: 'SET', change: { keepAudio: true } })
  send({ type: 'SET', change: { tolerance: 3 } })
  await expect.poll(() => batch().maxOutputCount).toBe(20)
  expect(batch().count).toBe(7)
  // What the user chose is kept: a drive may be unplugged today.
  expect(JSON.parse(asked('draft:save').at(-1).text)).toMatchObject({ count: 10, tolerance: 3 })
  expect(asked('estimate_max_videos').slice(before)).toMatchObject([{ tolerance: 3 }])

  answersWith({ estimate_max_videos: rejects })
  add('vBody', '/9 more')
  await expect.poll(() => batch().estimateFailed).toBe(true)
  expect(batch()).toMatchObject({ maxOutputCount: 0, count: 7 })
})

test('every setting reaches the host, also when the project is opened again, until the user starts over', async () => {
  const savedAs = (name: string) => asked('draft:save').findLast((draft) => draft.name === name)
  answersWith({ 'draft:load': ({ name }) => savedAs(name)?.text ?? null })
  // All are listed, so that the compiler leads here from a new one: it belongs in a request too.
  const settings: BatchSettings = {
    count: 2,
    tolerance: 5,
    sectionDurations: { open: 2, body: 9, end: 4 },
    keepAudio: true,
    audioVolumes: { source: 0.5, voice: 1.5 },
  }
  const before = await openProject()
  before.send({ type: 'SET', change: settings })
  before.close()

  const { add, send, startOver, state, batch } = await openProject()
  async function expectRequests(expected: BatchSettings) {
    for (const key of ['vOpen', 'vBody', 'vEnd'] as const) add(key, '/5 next')
    const { count, tolerance, sectionDurations, keepAudio, audioVolumes } = expected
    // Read right after the clips are added, before the new estimate of 7 could lower the second
    // round's 10.
    expect(batch().count).toBe(count)
    send({ type: 'GENERATE', count })
    await expect.poll(state).toBe('complete')
    const planning = { tolerance, sectionDurations }
    expect(asked('estimate_max_videos').at(-1)).toEqual({ storageDir: '/shop', ...planning })
    expect(asked('generate_combo_specs').at(-1)).toMatchObject({ count, ...planning })
    const volumes = { sourceVolume: audioVolumes.source, voiceVolume: audioVolumes.voice }
    expect(asked('generate_batch').at(-1)).toMatchObject({ keepAudio, ...volumes })
  }
  await expectRequests(settings)
  startOver()
  await expectRequests({
    count: 10,
    tolerance: 2,
    sectionDurations: { open: 3, body: 15, end: 3 },
    keepAudio: false,
    audioVolumes: { source: 1, voice: 1 },
  })
})

test('what is changed while a batch is prepared is for the next one', async () => {
  const { add, send, state } = await openFilledProject()
  add('vBody', '/9 late') // it is measured before anything is planned
  send({ type: 'GENERATE', count: 1 })
  // Sent while '/9 late' is still being measured. The running batch has to keep the values from
  // the moment it was asked for, tolerance 2 and no kept audio.
  send({ type: 'SET', change: { tolerance: 9, keepAudio: true } })
  await expect.poll(state).toBe('complete')
  expect(asked('generate_combo_specs')).toMatchObject([{ tolerance: 2 }])
  expect(asked('generate_batch')).toMatchObject([{ keepAudio: false }])
})

const storedItem = (name: string) => ({
  id: name,
  originalPath: `/${name}`,
  fileName: name,
  duration: 5,
  fileState: '1048576 1',
})

test('a project opens with the clips it had, whatever else its file holds', async () => {
  const copy = { normalizeStatus: 'done', normalizedPath: '/shop/normalized/b.mp4' }
  answersWith({
    // Holds what a stored file may contain: an item stopped halfway, null and an empty object, a
    // pool that is no list, a finished copy and an unknown pool. Just 'a' and 'b' survive, both as
    // pending and without a copy.
    load_pools: () => ({
      vOpen: [{ ...storedItem('a'), normalizeStatus: 'normalizing' }, null, {}],
      vBody: 'damaged',
      vEnd: [{ ...storedItem('b'), ...copy }],
      more: [storedItem('c')],
    }),
  })
  const { items } = await openProject()
  const waiting = { isSelected: true, normalizeStatus: 'pending' }
  expect(items()).toEqual({
    a: { ...storedItem('a'), ...waiting, previewUrl: 'media:///%2Fa' },
    b: { ...storedItem('b'), ...waiting, previewUrl: 'media:///%2Fb' },
  })
  // The copies of a batch that was cut short are cleared away.
  expect(asked('cleanup_normalized_files')).toHaveLength(1)
})

test('clips that a newer version has saved are left to it', async () => {
  answersWith({ load_pools: () => ({ version: 99, vOpen: [storedItem('a')] }) })
  // The start has to fail rather than open with empty pools, which could then be saved over the
  // newer file.
  const starting = videoWork.start({ id: 'p1', dir: '/shop' })
  await expect(starting).rejects.toMatchObject({ name: 'pools', isNewer: true })
})

test('a clip that is still being copied is ready by itself when that is done', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const file = { size: 1, mtime: 1, isDirectory: false }
  vi.spyOn(api.fs, 'stat').mockImplementation(async () => ({ ...file }))
  let duration_secs = 0
  const probe_media = async () => ({ duration_secs, video_codec: 'h264', audio_codec: 'aac' })
  answersWith({ probe_media })

  const { add, items, close } = await openProject()
  add('vOpen', '/phone')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(items().phone).toMatchObject({ normalizeError: 'PROBE_FAILED' })
  // The file grows for seven seconds, from size 2 to 8, and is reported as being copied instead of
  // unreadable. It then stays at 9, and the next successful reading makes it ready.
  for (file.size = 2; file.size < 9; file.size++) await vi.advanceTimersByTimeAsync(1000)
  expect(items().phone).toMatchObject({ normalizeStatus: 'error', normalizeError: 'COPYING' })

  duration_secs = 7
  await vi.advanceTimersByTimeAsync(10_000)
  expect(items().phone).toMatchObject({ normalizeStatus: 'pending', duration: 7 })
  expect(items().phone).not.toHaveProperty('normalizeError')

  // Its index came first, so that it could be read before all of it was there.
  add('vBody', '/early')
  await vi.advanceTimersByTimeAsync(2000)
  expect(items().early).toMatchObject({ duration: 7 })
  // A file that could be read is still watched for a while: a new mtime alone sends it back to
  // being copied.
  file.mtime++
  await vi.advanceTimersByTimeAsync(2000)
  expect(items().early).toMatchObject({ normalizeError: 'COPYING' })
  close()
})

test('files that were exported anew or deleted meanwhile are noticed, at the latest by the next batch', async () => {
  const { add, items, send, state } = await openFilledProject()
  const clip = (name: string) => `/shop/edited-videos/live/${name}`
  add('vBody', '/6 cut', '/7 deleted')
  add('vEnd', clip('8 last'))
  await expect.poll(() => items()['7 deleted']?.duration).toBe(7)
  // '/6 cut' gets a new mtime and is measured again, from 6 to 4 seconds. '/15 body' keeps mtime 1
  // and its length of 15, though the host would now answer 4.
  const mtimes: Record<string, number> = { '/6 cut': 2 }
  vi.spyOn(api.fs, 'stat').mockImplementation(async (path) => {
    if (path === '/7 deleted' || path === clip('8 last')) throw new Error('gone')
    return { size: 1_048_576, mtime: mtimes[path] ?? 1, isDirectory: false }
  })
  vi.spyOn(api.fs, 'exists').mockImplementation(async (path) => path !== '/7 deleted')
  answersWith({
    probe_media: async ({ filePath }) => {
      if (filePath === '/7 deleted') throw new Error('No such file')
      return { duration_secs: 4, video_codec: 'h264', audio_codec: 'aac' }
    },
  })
  tellMade([clip('1')]) // the video was cut into fewer clips
  await expect.poll(() => items()['6 cut']?.duration).toBe(4)
  // A missing file of the user stays in the pool with an error, but '8 last', from the folder the
  // new clip was made in, leaves it.
  expect(items()['7 deleted']?.normalizeError).toBe('FILE_GONE')
  expect(items()).not.toHaveProperty('8 last')
  expect(items()['15 body']?.duration).toBe(15)

  tellDeleted(['/5 open'])
  expect(items()).not.toHaveProperty('5 open')
  // Being told of a deletion removes the clip at once. It is added again because a batch needs an
  // opening.
  add('vOpen', '/5 open')

  // Nobody tells of this change, so the batch has to find it when it starts. Both body clips then
  // have 4 seconds, and '7 deleted' isn't among them.
  mtimes['/15 body'] = 3
  send({ type: 'GENERATE', count: 1 })
  await expect.poll(state).toBe('complete')
  const [{ clips }] = asked('generate_combo_specs')
  expect(clips.vBody.map(({ duration }: PoolItem) => duration)).toEqual([4, 4])
})

test('clips that were gone or cut short are tried again when their project is opened', async () => {
  const faulty = (name: string, normalizeError: string) => ({
    ...storedItem(name),
    normalizeStatus: 'error',
    normalizeError,
  })
  answersWith({
    load_pools: () => ({
      vOpen: [
        faulty('7 back', 'FILE_GONE'),
        faulty('6 cut short', 'CancelledError'),
        faulty('gone', 'PROBE_FAILED'),
        faulty('x', 'DAMAGED'),
      ],
    }),
  })
  const { items } = await openProject()
  await expect.poll(() => items()['7 back']?.duration).toBe(7)
  const errors = Object.values(items()).map(({ normalizeError }) => normalizeError)
  // The first two are read again and lose their error. 'gone' is tried as well and now gets the
  // more exact reason, while the damaged clip keeps its mark.
  expect(errors).toEqual([undefined, undefined, 'FILE_GONE', 'DAMAGED'])
})
