/*
 * Opens each older tool in a sample project shortly before and shortly after its closing day.
 * Before, the page shows its notice and content and marks the news of its work as seen; after, the
 * address leads to the workflow that takes its place. The date is faked for each test, while
 * storage and the project's folder are set up afresh.
 */
import { createMemoryHistory } from '@tanstack/react-router'
import { act } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { hostState } from '../gallery/fakeHost'
import { SampleApp } from '../gallery/SampleApp'
import { projects } from '../gallery/sampleData'
import { i18n } from '../i18n/i18n'
import { workIn } from '../project/work'
import { PROJECT_DIR } from '../testing/openTool'
import { render } from '../testing/render'
import { AREAS } from './areas'
import { areaRoutes } from './routes'

// The router loads them on demand, which may take longer than the tests wait.
await import('../areas/scenes/older/SceneDetectorPage')
await import('../areas/titles/older/AutoThumbnailPage')
await import('../areas/tiktok/older/TikTokUploaderPage')
await import('../areas/videos/older/VideoGeneratorPage')
await import('../areas/voice/older/VoiceGeneratorPage')
await import('../project/page/ProjectPage')

await i18n.changeLanguage('en')

/**
 * Months count from zero, so this is 3 August 2026.
 */
const old = projects.map((project) => ({ ...project, createdAt: Date.UTC(2026, 7, 3) }))

async function open(tool: string, now: Date) {
  // Only Date is faked: the timers stay real, or the polling below would never go on.
  vi.useFakeTimers({ toFake: ['Date'], now })
  const history = createMemoryHistory({ initialEntries: [`/projects/${old[0]?.id}/${tool}`] })
  await render(<SampleApp history={history} screens={areaRoutes} user={null} projects={old} />)
  return history
}

beforeEach(() => {
  localStorage.clear()
  hostState.files.set(PROJECT_DIR, { url: '', size: 0 })
})
afterEach(() => void vi.useRealTimers())

/**
 * The tool's id, a text that its page shows, and the workflow that its address leads to later.
 */
const TOOLS = [
  ['video-generator', 'Create video', 'video-workflow'],
  ['scene-detector', 'Cut and save video', 'scene-workflow'],
  ['voice-generator', 'Create voice', 'voice-workflow'],
  ['auto-thumbnail', 'Add video titles', 'title-workflow'],
  ['tiktok-uploader', 'Batch upload videos', 'tiktok-workflow'],
] as const

test.each(TOOLS)('%s is open until its closing day', async (tool, content) => {
  // Month 9 is October: 23:00 local time on the 14th, one hour before the closing day begins.
  await open(tool, new Date(2026, 9, 14, 23))
  const page = expect.poll(() => document.body.textContent)
  await page.toContain('The old version closes on 15/10/2026')
  await page.toContain(content)

  // Who is there sees how its work has ended, so that the project may close.
  const work = AREAS.find(({ tools }) => tools.some(({ id }) => id === tool))?.work
  const news = work && workIn(PROJECT_DIR, work)?.news
  await act(async () => news?.set({}))
  // Null means that the page has taken note. If no work were found, this would be undefined and
  // the test would fail.
  await expect.poll(() => news?.get()).toBeNull()
})

test.each(TOOLS)('%s leads to its workflow from then on', async (tool, _, workflow) => {
  // One minute past midnight on 15 October, local time.
  const history = await open(tool, new Date(2026, 9, 15, 0, 1))
  await expect.poll(() => history.location.pathname).toContain(workflow)
})
