/*
 * Walks through the title tool as a user would, from writing a title to the finished list and
 * back, against the faked host. The setup puts two videos into a saved draft before the tool
 * opens, so the test needs no import step. Its steps build on one another: the text written early
 * is what the export counts and what must still be there after going back.
 */
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { answers, hostState } from '../../../gallery/fakeHost'
import { projects } from '../../../gallery/sampleData'
import { i18n } from '../../../i18n/i18n'
import { openTool, PROJECT_DIR, question } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { fill } from '../../../testing/render'
import { resetTitleHost, titleAnswers, titleHost } from '../gallery/fakeTitleHost'

// The router loads them on demand, which may take longer than the tests wait.
await import('./AutoThumbnailPage')
await import('../../../project/page/ProjectPage')

await i18n.changeLanguage('en')

beforeEach(() => {
  localStorage.clear()
  // The preview compares the stored value with 'false', so it starts without playing.
  localStorage.setItem('quorvane:auto-thumbnail-animate-preview', 'false')
  // Before the tool closes, in a project that is older than its successor.
  vi.setSystemTime(new Date(2026, 9, 1))
  for (const project of projects) project.createdAt = 0
  Object.assign(answers, titleAnswers, { extract_source_frame: () => '' })
  const videos = ['a', 'b'].map((id) => ({ id, path: `/clips/${id}.mp4`, content: {} }))
  // Without these entries probe_media would pass on a length of 0 for both videos.
  for (const { path } of videos) hostState.files.set(path, { url: '', size: 1 })
  resetTitleHost({ drafts: { title: JSON.stringify({ version: 1, videos }) } })
  hostState.files.set(PROJECT_DIR, { url: '', size: 0 })
  // Vitest runs a function returned from beforeEach after the test, which here gives back the real
  // clock.
  return () => void vi.useRealTimers()
})

const text = () => document.body.textContent

test('titles are written, made and listed, and going back loses none', async () => {
  await openTool('auto-thumbnail')
  await press('Keep the old version')
  await press('Add video titles')
  await act(async () => dispatchEvent(new KeyboardEvent('keydown', { key: 'Delete' })))
  expect(text()).toContain('Font size') // the layer that is shown stays
  await press('Breaking news')
  await fill(document.querySelector('#title-text-headline') as HTMLTextAreaElement, 'Hàng về')
  await press('Create titles in bulk')
  // Only video a has got text. Of the two, b is thus the one without, the export makes 1 of 1, and
  // a-title-card.mp4 is the only name listed.
  await expect.poll(question).toContain('1 video has no text yet')
  await press('Export 1 video with text')
  await expect.poll(text).toContain('Created 1/1 video')
  expect(titleHost.videos.map(({ name }) => name)).toEqual(['a-title-card.mp4'])

  await press('Back to list')
  await expect.poll(text).toContain('Titled videos (1)')
  await press('Add video titles')
  expect(document.querySelector('#title-text-headline')).toHaveProperty('value', 'Hàng về')
  await press('Clear all')
  expect(question()).toContain('Your edits to these videos will be lost too.')
  await press('Remove all')
  await expect.poll(text).toContain('Add the videos that are to get titles.')
})
