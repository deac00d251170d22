/*
 * Follows one piece of news through the app: it is set on the scene work of the open project while
 * the user is in another tool, then again while the user is in the tool itself. The first has to
 * come as a message and a sign in the sidebar, the second only through the screen reader.
 */
import '../../gallery/fakeHost'
import { act } from 'react'
import { expect, test } from 'vitest'
import { sceneWork } from '../../areas/scenes/work/sceneWork'
import { projects } from '../../gallery/sampleData'
import { i18n } from '../../i18n/i18n'
import { Announcer } from '../../kit/overlays/Announcer'
import { Toaster } from '../../kit/overlays/Toaster'
import { workIn } from '../../project/work'
import { newsOf } from '../../project/workNews'
import { openTool, PROJECT_DIR } from '../../testing/openTool'
import { press } from '../../testing/press'
import { render } from '../../testing/render'

// The router loads them on demand, which may take longer than the tests wait.
await import('../../project/page/ProjectPage')
await import('../../areas/downloader/screen/TikTokDownloaderPage')
await import('../../areas/scenes/workflow/SceneWorkflowPage')

await i18n.changeLanguage('en')

const textOf = (selector: string) => document.querySelector(selector)?.textContent
const message = () => textOf('[data-sonner-toast]')
const spoken = () => textOf('[aria-live=polite][role=status].sr-only')
const link = () => textOf('[data-sidebar=menu-button][data-href$=scene-workflow]')

test('who is elsewhere is led to what has ended, and who is there hears of it', async () => {
  await render(
    <>
      <Toaster />
      <Announcer />
    </>,
  )
  await openTool('tiktok-downloader')
  // The work has to exist first; otherwise the optional calls in tell would silently set nothing.
  await expect.poll(() => workIn(PROJECT_DIR, sceneWork)).not.toBeNull()
  const tell = (count: number) =>
    act(async () => workIn(PROJECT_DIR, sceneWork)?.news?.set(newsOf('cut', count, 0)))

  await tell(12)
  // Title, description and button run together in the text. The project's name is there because
  // the list holds more than one project.
  await expect.poll(message).toBe(`Video Editing · ${projects[0]?.name}Cut into 12 parts.Show`)
  expect([link(), spoken()]).toEqual(['Video Editing(something new)', ''])

  await press('Show')
  await expect.poll(() => textOf('[data-slot=screen]')).toContain('Add videos')
  // Opening the tool clears its news, which takes away both the message and the sign in the
  // sidebar.
  await expect.poll(message).toBeUndefined()
  expect(link()).toBe('Video Editing')

  // The user is now on the tool's own page, so the same kind of news is spoken and no message
  // appears.
  await tell(3)
  await expect.poll(spoken).toBe('Cut into 3 parts.')
  expect(message()).toBeUndefined()
})
