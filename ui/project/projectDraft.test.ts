import { expect, test, vi } from 'vitest'
import { batchSettings, DEFAULT_BATCH_SETTINGS } from '../../common/videos'
import { loadProjectDraft, loadProjectSettings, saveProjectDraft } from './projectDraft'

test.each([
  ['the stored text, also an emptied one', async () => 'null', 'null'],
  ['the old storage when the host has none', async () => null, 'old'],
  ['the old storage when the host fails', async () => Promise.reject(new Error('gone')), 'old'],
])('reads %s', async (_, invoke, expected) => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('api', { invoke })
  localStorage.setItem('quorvane:scene-draft:/p', 'old')
  expect(await loadProjectDraft('/p', 'scene', 'quorvane:scene-draft:/p')).toBe(expected)
})

test('a draft without a text is emptied', () => {
  const invoke = vi.fn(async () => {})
  vi.stubGlobal('api', { invoke })
  saveProjectDraft('/p', 'scene', null)
  expect(invoke).toHaveBeenCalledWith('draft:save', {
    projectDir: '/p',
    name: 'scene',
    text: 'null',
  })
})

test.each([
  [
    '{"count":0,"tolerance":5,"keepAudio":"yes","sectionDurations":{"open":5,"body":301}}',
    { tolerance: 5, sectionDurations: { open: 5, body: 15, end: 3 } },
  ],
  ['{"count":4,"sectionDurations":7}', { count: 4 }],
  ['[]', {}],
  ['{"count":', {}],
])('of the settings %s, all that can be used is kept', async (text, kept) => {
  vi.stubGlobal('api', { invoke: async () => text })
  expect(await loadProjectSettings('/p', 'batch-settings', batchSettings)).toEqual({
    ...DEFAULT_BATCH_SETTINGS,
    ...kept,
  })
})
