/*
 * Checks how drafts and settings of a project are loaded and saved, against a mocked host call.
 * The stored text is what the mock resolves with, and the names of the calls show that loading
 * sends one request and writes nothing.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { z } from 'zod'
import { listOf, text } from '../../common/checks'
import type { DraftName } from '../../common/projects'
import { batchSettings, DEFAULT_BATCH_SETTINGS } from '../../common/videos'
import {
  loadProjectDraft,
  loadProjectSettings,
  saveProjectDraft,
  UnreadableDraft,
} from './projectDraft'

const invoke = vi.fn()
beforeEach(() => {
  invoke.mockReset()
  vi.stubGlobal('api', { invoke })
  vi.spyOn(console, 'error').mockReturnValue()
  // The old storage has a draft in every test, so a result without it shows that it was passed
  // over.
  localStorage.setItem('quorvane:scene-draft:/p', '{"of":"old"}')
})

const scene = z.object({ of: text })
const load = () => loadProjectDraft('/p', 'scene', scene, 'quorvane:scene-draft:/p')
const requests = () => invoke.mock.calls.map(([name]) => name)

// The text 'null' means a draft that was emptied and gives none; a real null means the host has no
// draft, and only then does the old storage count.
test.each([
  ['the stored one', '{"of":"now"}', { of: 'now' }],
  ['none once it was emptied', 'null', null],
  ['that of the old storage when the host has none', null, { of: 'old' }],
])('loads %s', async (_, stored, draft) => {
  invoke.mockResolvedValue(stored)
  expect(await load()).toEqual(draft)
  expect(requests()).toEqual(['draft:load'])
})

/**
 * Falls back to an empty list for anything, so it would accept a newer file too. The version must
 * therefore be looked at before the form.
 */
const texts = listOf(text).catch([])

test.each<[DraftName, string, z.ZodType, isNewer: boolean]>([
  ['scene', '{"of":"no', scene, false],
  ['scene', '[]', scene, false],
  ['scene', '{"version":"1"}', scene, false],
  ['scene', '{"version":99}', scene, true],
  ['scene', '{"version":99,"of":"now"}', scene, true],
  ['title-pictures', '{"version":99}', z.record(text, text).catch({}), true],
  ['batch-settings', '{"version":99,"count":4}', batchSettings, true],
  ['tiktok-downloads', '{"version":99,"jobs":[]}', texts, true],
])('leaves what it can not read where it is: %s with %s', async (name, stored, form, isNewer) => {
  invoke.mockResolvedValueOnce(stored)
  // One promise serves both checks, so a single request is expected.
  const loading = loadProjectDraft('/p', name, form)
  await expect(loading).rejects.toThrow(UnreadableDraft)
  await expect(loading).rejects.toMatchObject({ projectDir: '/p', name, isNewer })
  expect(requests()).toEqual(['draft:load'])
})

test('a draft that can not be read is not taken for none', async () => {
  const fail = (reason: string) =>
    invoke.mockRejectedValue(Object.assign(new Error(reason), { name: 'IoError', reason }))
  // A file in use becomes an UnreadableDraft, while a missing project keeps its own error.
  fail('FILE_IN_USE')
  await expect(load()).rejects.toThrow(UnreadableDraft)
  fail('PROJECT_GONE')
  await expect(load()).rejects.toThrow('PROJECT_GONE')
})

test('null empties a draft', () => {
  saveProjectDraft('/p', 'scene', null)
  const draft = { projectDir: '/p', name: 'scene', text: 'null' }
  expect(invoke).toHaveBeenCalledWith('draft:save', draft)
})

// Fields are judged one by one: count 0, keepAudio "yes" and body 301 give way to defaults,
// tolerance 5 and open 5 stay. Inside sectionDurations, body becomes 15 and the absent end 3. A
// list has nothing usable and gives plain defaults.
test.each([
  [
    '{"count":0,"tolerance":5,"keepAudio":"yes","sectionDurations":{"open":5,"body":301}}',
    { tolerance: 5, sectionDurations: { open: 5, body: 15, end: 3 } },
  ],
  ['{"count":4,"sectionDurations":7}', { count: 4 }],
  ['[]', {}],
])('of the settings %s, all that can be used is kept', async (text, kept) => {
  invoke.mockResolvedValue(text)
  expect(await loadProjectSettings('/p', 'batch-settings', batchSettings)).toEqual({
    ...DEFAULT_BATCH_SETTINGS,
    ...kept,
  })
})
