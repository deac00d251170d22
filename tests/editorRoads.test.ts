/*
 * Follows one project through several tools, as a user would: a voice and a clip are brought into
 * the video editor, exported together, and the result is looked for in TikTok posting and in the
 * title workflow. Everything happens in a single test, where each step needs what the one before
 * it left behind. Waiting for an element is often the check itself, since the test fails when it
 * doesn't appear in time.
 */
import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { TikTokProfile } from '../common/tiktok'
import { readTracks } from '../host/lib/media/tracks'
import { invoke, startApplication } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { stepsOn } from './support/exportWorkflow'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
})
afterAll(() => app.stop())

/**
 * Encoder options stand between the source and the path, because ffmpeg applies them to the output
 * that follows.
 */
async function make(path: string, source: string, ...encoder: string[]) {
  await mkdir(dirname(path), { recursive: true })
  await ffmpeg('-f', 'lavfi', '-i', source, ...encoder, path)
}

const ACCOUNT: TikTokProfile = {
  id: 'shop',
  label: 'shop',
  userDataDir: '',
  createdAt: '',
  proxy: null,
  loginStatus: 'ok',
  username: 'shop',
  avatarUrl: null,
  lastVerifiedAt: null,
  engine: 'chrome',
}

test('a clip and a voice of the project become a video, which goes on to TikTok and to the titles', async () => {
  const { page, folder, answers, callsOf } = app
  const request = { name: 'Áo dài', parentPath: folder }
  const { id, dir = '' } = await invoke(page, 'create_project', request)
  // Both files are in the project's folders before any tool is opened, so the tools find them
  // there as their own results.
  await make(join(dir, 'edited-videos/live/clip.mp4'), 'color=red:s=90x160:r=30:d=1', ...x264)
  await make(join(dir, 'voices/voice_hello.wav'), 'sine=d=1')
  await invoke(page, 'tiktok:profiles_save', { profiles: [ACCOUNT] })
  await signIn(app)
  await page.setViewport({ width: 1366, height: 768 })
  const { press, sees } = stepsOn(page)
  const open = (tool: string) => page.goto(new URL(`/projects/${id}/${tool}`, page.url()).href)

  await open('voice-workflow')
  await press('Use: Video Editor')
  await page.locator('[data-asset] [title="voice_hello.wav"]').click()
  await page.locator('[aria-label="More options"]').click()
  await page.locator('[role=menuitem]::-p-text(Add from other workflows)').click()
  await page.locator('[role=dialog] label').click()
  await press('Add 1 video')
  // The dialog has to be gone before the library behind it is clicked.
  await page.waitForSelector('[role=dialog]', { hidden: true })
  await page.locator('[data-asset] [title="clip.mp4"]').click()
  await expect.poll(() => page.$$('[data-clip]')).toHaveLength(2)

  const video = join(dir, 'editor-videos', 'Áo dài.mp4')
  answers.saveDialog.push(video)
  await page.locator('text/Export').click()
  await page.locator('text/MP4 - video').click()
  await sees('Video exported')
  // Exactly one dialog was opened, and it already suggested the project's own folder and name,
  // accents and space included.
  expect(callsOf('saveDialog')).toMatchObject([[{ defaultPath: video }]])
  // Within 0.05 seconds, so both the picture and the voice made it into the file at full length.
  expect(await readTracks(video)).toEqual({
    pictureSecs: expect.closeTo(1, 1),
    soundSecs: expect.closeTo(1, 1),
  })

  await press('TikTok Posting')
  await page.waitForSelector('[data-id=videos] li::-p-text(Áo dài.mp4)')
  await open('title-workflow')
  await press('More options')
  await page.locator('[role=menuitem]::-p-text(Add from other workflows)').click()
  // The dialog must open on the video editor's tab by itself; the label clicked next is taken from
  // what it shows.
  await page.waitForSelector('[role=tab][aria-selected=true]::-p-text(Video Editor)')
  await page.locator('[role=dialog] label').click()
  await press('Add 1 video')
  await page.waitForSelector('[data-id=videos] li::-p-text(Áo dài.mp4)')
})
