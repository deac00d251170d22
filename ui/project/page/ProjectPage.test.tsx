/*
 * Runs the sample app on a memory history with a fake host, and checks what the project page shows
 * and where the address ends up. The mock findDir answers the host's request for a project's
 * folder, so its calls tell how often a project was opened. Tests replace single answers or the
 * clock, then read the text of the screen until it fits.
 */
import { createMemoryHistory } from '@tanstack/react-router'
import { act, StrictMode } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DRAFT_VERSIONS } from '../../../common/projects'
import { areaRoutes } from '../../app/routes'
import { answers, hostState } from '../../gallery/fakeHost'
import { SampleApp } from '../../gallery/SampleApp'
import { i18n } from '../../i18n/i18n'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { isAllSaved } from '../backgroundSaves'
import { saveProjectDraft } from '../projectDraft'

// The router loads them on demand, which may take longer than the tests wait.
await import('./ProjectPage')
await import('../../areas/projects/list/ProjectsPage')

// The tests compare English texts and press buttons by their English labels.
await i18n.changeLanguage('en')

const projects = ['p1', 'p2'].map((id) => ({ id, name: `Shop ${id}`, createdAt: 0, updatedAt: 0 }))
const findDir = vi.fn()

beforeEach(() => {
  hostState.projects = projects
  // The reset drops the calls and the answers of the test before, so counts start at zero: p1 is
  // found at /videos/p1.
  findDir.mockReset().mockImplementation(({ projectId }) => `/videos/${projectId}`)
  answers.get_project_dir = findDir
})
afterEach(() => vi.useRealTimers())

/**
 * StrictMode runs effects twice on mounting in development, so the counts of openings below also
 * have to hold when the page's effects are torn down and set up again.
 */
async function open(path: string) {
  const history = createMemoryHistory({ initialEntries: [path] })
  await render(
    <StrictMode>
      <SampleApp history={history} screens={areaRoutes} user={null} projects={projects} />
    </StrictMode>,
  )
  return history
}

/**
 * Undefined while there is no screen element, and an empty string when the screen is there but
 * shows nothing.
 */
const screen = () => document.querySelector('[data-slot=screen]')?.textContent

test.each([
  ['/projects/p1', '/projects/p1/video-workflow', 'Import media'],
  ['/projects/p1/nonsense', '/projects/p1/video-workflow', 'Import media'],
  ['/projects/p1/tiktok-downloader', '/projects/p1/tiktok-downloader', 'TikTok Downloader'],
  ['/projects/p1/scene-detector', '/projects/p1/scene-workflow', 'Video Editing Workflow'],
])('%s leads to %s', async (from, to, title) => {
  // Months count from 0, so this is 16 October 2026. Just Date is faked; real timers keep the
  // polling going.
  vi.useFakeTimers({ now: new Date(2026, 9, 16), toFake: ['Date'] }) // older tools have closed
  const history = await open(from)
  await expect.poll(screen).toContain(title)
  expect(history.location.pathname).toBe(to)
  // Still one entry: the redirect replaces the address, so going back does not lead to the old
  // one.
  expect(history.length).toBe(1)
})

test('a project stays open while the user changes tools, and no longer', async () => {
  const history = await open('/projects/p1/video-workflow')
  const visit = (path: string) => act(async () => history.push(path))
  // Each matcher called on this polls afresh, so one constant serves all the checks below.
  const opened = expect.poll(() => findDir.mock.calls.map(([{ projectId }]) => projectId))
  await visit('/projects/p1/title-workflow')
  await expect.poll(screen).toContain('Title video workflow')
  // Still one request after the change from one tool of p1 to another.
  await opened.toEqual(['p1'])

  await visit('/projects/p2/title-workflow')
  await opened.toEqual(['p1', 'p2'])
  await expect.poll(screen).toContain('Title video workflow')
  await visit('/projects')
  await expect.poll(screen).toContain('Projects (2)')
  await visit('/projects/p2/title-workflow')
  // The visit to the list has closed p2, which is why it is asked for a second time.
  await opened.toEqual(['p1', 'p2', 'p2'])
})

test('a project that takes too long can be opened again', async () => {
  vi.useFakeTimers()
  // A promise that never settles keeps the project in the opening state.
  findDir.mockReturnValue(new Promise(() => {}))
  await open('/projects/p1/video-workflow')
  const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  // 300 ms is below the fade delay of 400, so nothing shows; at 600 the message does. The next
  // 10,000 ms pass the recovery limit.
  await wait(300)
  expect(screen()).toBe('')
  await wait(300)
  expect(screen()).toBe('Preparing "Shop p1"...')
  await wait(10_000)
  expect(screen()).toContain('longer than expected')

  await press('Retry opening')
  expect(findDir).toHaveBeenCalledTimes(2)
  // The retry starts the limit anew: 9,000 ms are not enough, and the further 1,000 reach it.
  await wait(9000)
  expect(screen()).toBe('Preparing "Shop p1"...')
  await wait(1000)
  expect(screen()).toContain('longer than expected')
})

test('a project that is gone is not asked for, and the way back is open', async () => {
  const history = await open('/projects/gone/video-workflow')
  await expect.poll(screen).toContain('"gone" no longer exists')
  // Opening needs an entry in the list, and "gone" has none.
  expect(findDir).not.toHaveBeenCalled()
  await press('Back to projects')
  // The first press just opens the confirmation; this one agrees to leave.
  await press('Back')
  await expect.poll(() => history.location.pathname).toBe('/projects')
})

test('a tool whose draft can not be read waits for the user, and the others work', async () => {
  // JSON that breaks off in the middle, as in a file that was not written to its end.
  const drafts = new Map([['scene', '{"version":1,"vid']])
  const aside: string[] = []
  answers['draft:load'] = ({ name }) => drafts.get(name) ?? null
  answers['draft:save'] = ({ name, text }) => void drafts.set(name, text)
  answers['draft:set_aside'] = ({ name }) => {
    aside.push(drafts.get(name) ?? '')
    drafts.delete(name)
  }
  const history = await open('/projects/p1/video-workflow')
  await expect.poll(screen).toContain('Import media')
  await act(async () => history.push('/projects/p1/scene-workflow'))
  await expect.poll(screen).toContain('/videos/p1/.drafts/scene.json')

  // One version above the one this build knows, which changes the card from damaged to saved by a
  // newer app.
  const newer = JSON.stringify({ version: DRAFT_VERSIONS.scene + 1 })
  drafts.set('scene', newer)
  await press('Try again')
  await expect.poll(screen).toContain('newer version')
  // Trying again reads the file but must not write to it.
  expect([...drafts]).toEqual([['scene', newer]])
  await press('Start over')
  await expect.poll(screen).toContain('Add videos')
  // The newer text was put aside unchanged, and with no draft left the tool starts empty.
  expect(aside).toEqual([newer])
})

test('who finds the changes of another computer chooses between both', async () => {
  // As long as this is set, saves are refused as changed elsewhere; setting the draft aside clears
  // it.
  let theirs: string | null = 'theirs'
  const saved: string[] = []
  answers['draft:save'] = ({ name, text }) => {
    if (theirs) throw Object.assign(new Error(), { name: 'ChangedElsewhereError', reason: name })
    saved.push(text)
  }
  answers['draft:set_aside'] = ({ name }) => {
    expect(name).toBe('scene')
    theirs = null
  }
  await open('/projects/p1/video-workflow')
  await expect.poll(screen).toContain('Import media')
  const change = (text: string) => {
    const draft = { version: DRAFT_VERSIONS.scene, text }
    // Saves the scene draft directly while another tool is on the screen, so the choice has to
    // appear whichever tool is open.
    return act(async () => saveProjectDraft('/videos/p1', 'scene', draft))
  }
  await change('mine')
  await expect.poll(screen).toContain('Another computer has changed "Shop p1" too')
  await press('Open the other one')
  await expect.poll(screen).toContain('Import media')
  // Opening the other version asks for the folder again, leaves nothing waiting to be saved and
  // drops "mine" unsaved.
  expect([findDir.mock.calls.length, await isAllSaved(), saved]).toEqual([2, true, []])

  await change('mine again')
  await press('Keep mine')
  await expect.poll(screen).toContain('Import media')
  // The other draft is set aside first, which lets this save through; "mine" does not come back.
  expect(saved).toEqual([expect.stringContaining('mine again')])
})

test('until its closing day a retired tool can be used, and tells of its successor once', async () => {
  // 5 October 2026, ten days before the closing day that the dialog names.
  vi.useFakeTimers({ now: new Date(2026, 9, 5), toFake: ['Date'] })
  const dialog = () => document.querySelector('[data-slot=dialog-popup]')?.textContent
  const history = await open('/projects/p1/scene-detector')
  await expect.poll(dialog).toContain('until 15/10/2026')
  await press('Keep the old version')
  await expect.poll(dialog).toBeUndefined()

  await act(async () => history.push('/projects/p1/title-workflow'))
  await expect.poll(screen).not.toContain('Scene Splitter')
  await act(async () => history.back())
  await expect.poll(screen).toContain('Scene Splitter now has a new version')
  // On the second visit the news stands in the screen itself, not in a dialog.
  expect(dialog()).toBeUndefined()
  await press('Switch to the new version')
  await expect.poll(() => history.location.pathname).toBe('/projects/p1/scene-workflow')
})
