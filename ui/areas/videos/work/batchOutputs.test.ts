/*
 * Checks how project videos are split into the latest batch and the earlier ones. Table rows pass
 * stored data through a stubbed `api` into `loadBatches`, then `byBatch`, and compare short name
 * lists, so order within a group counts too. The last test calls `withBatch` directly, without
 * storage.
 */
import { expect, test, vi } from 'vitest'
import type { ProjectFile } from '../../../../common/projects'
import { byBatch, loadBatches, withBatch } from './batchOutputs'

/**
 * With the default time of 0, a file predates each start in `batches`, so only its number can
 * place it there.
 */
const file = (name: string, modified_at = 0): ProjectFile => ({
  name,
  path: `/shop/videos/${name}`,
  file_type: 'video',
  size: 1,
  modified_at,
})
const numbered = (...numbers: number[]) => numbers.map((number) => file(`video_${number}.mp4`))

/** What is listed of these videos, after this was stored. */
async function listed(stored: unknown, files: ProjectFile[]) {
  // Null stays null instead of becoming the text "null", standing for a project with nothing
  // stored.
  const text = stored === null ? null : JSON.stringify(stored)
  // Must precede `loadBatches`; each `invoke` gets the same text, whatever its arguments.
  vi.stubGlobal('api', { invoke: async () => text })
  const { latest, earlier } = byBatch(files, await loadBatches('/shop'))
  const names = (videos: ProjectFile[]) =>
    videos.map(({ name }) => name.replace(/^video_|\.mp4$/g, '')).join(' ')
  return [names(latest), names(earlier)]
}

/**
 * Starts fall at 100, 900 and 1200, so `sale.mp4` at 1300 belongs to batch 12 and `old.mp4` at 200
 * to batch 1.
 */
const batches = [1, 9, 12].map((firstNumber) => ({ firstNumber, startedAt: firstNumber * 100 }))
/** As earlier versions stored it. */
const outputs = [9, 10].map((number) => ({
  id: `${number}`,
  name: `video_${number}.mp4`,
  sizeLabel: '1,00 MB',
  path: `C:\\shop\\videos\\video_${number}.mp4`,
}))

test.each<[string, unknown, ProjectFile[], string[]]>([
  [
    'the latest batch first, 2 before 10',
    { version: 2, batches },
    numbered(10, 2, 9, 12, 1),
    ['12', '9 10 1 2'],
  ],
  ['one that made nothing', { version: 2, batches }, numbered(1, 10, 9), ['9 10', '1']],
  [
    'renamed videos',
    { version: 2, batches },
    [...numbered(12, 1), file('sale.mp4', 1300), file('old.mp4', 200)],
    ['12 sale', '1 old'],
  ],
  [
    'renamed videos of a project that was copied',
    { version: 2, batches },
    [file('video_12.mp4', 5000), file('video_1.mp4', 5000), file('old.mp4', 5000)],
    ['12', 'old 1'],
  ],
  ['no batch that is known', null, numbered(2, 1), ['1 2', '']],
  ['the last batch of an earlier version', outputs, numbered(10, 9, 2, 1), ['9 10', '1 2']],
  ['the one after it was cut off', outputs, numbered(11, 10, 9, 2), ['11', '9 10 2']],
  ['started over in an earlier version', [], numbered(2, 1), ['', '']],
])('lists videos by their batches: %s', async (_, stored, files, expected) => {
  expect(await listed(stored, files)).toEqual(expected)
})

test('numbers that are given anew belong to the new batch', () => {
  // Starting again at 9 drops the old entries 9 and 12, leaving 1 and the new 9.
  const after = withBatch(batches, 9)
  expect(after.map(({ firstNumber }) => firstNumber)).toEqual([1, 9])
  expect(byBatch(numbered(9, 1), after)).toMatchObject({
    latest: [{ name: 'video_9.mp4' }],
    lacksLast: false,
  })
})
