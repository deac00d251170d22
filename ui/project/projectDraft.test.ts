import { expect, test, vi } from 'vitest'
import { loadProjectDraft, saveProjectDraft } from './projectDraft'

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
