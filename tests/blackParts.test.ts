/*
 * Exports a video that has holes in its picture, and compares what the export dialog says about
 * them with the frames that really come out black. The scene is written into a new project before
 * the editor opens it. The dialog is then read twice more, after its own buttons have closed the
 * gaps and shortened the sound.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { EditorScene, SavedAsset } from '../common/editor'
import { makeOverlayClip } from '../ui/areas/editor/document/overlays'
import { sampleClip, sampleDocument } from '../ui/areas/editor/gallery/sampleDocument'
import { textSpec } from '../ui/areas/editor/presets/texts'
import { invoke, startApplication } from './support/application'
import { ffmpeg, pictureNumbers, x264 } from './support/clips'
import { exportVideo } from './support/editorVideo'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
})
afterAll(() => app.stop())

/** Between which frames the middle of a video is black. */
async function blackFrames(file: string) {
  const numbers = await pictureNumbers(file)
  // Lists the frames where black begins or ends. What lies before the first frame and after the
  // last is undefined and so counts as not black, which is why the list runs one past the end:
  // black that lasts to the end of 300 frames is closed by 300.
  return [...numbers.keys(), numbers.length].filter(
    (frame) => (numbers[frame] === 0) !== (numbers[frame - 1] === 0),
  )
}

test('before a video is exported, the user hears where it is black, and can close its gaps', async () => {
  const { page, folder } = app
  const [film, song] = [join(folder, 'film.mp4'), join(folder, 'song.mp3')]
  await ffmpeg('-f', 'lavfi', '-i', 'color=red:s=90x160:r=30:d=2', ...x264, film)
  await ffmpeg('-f', 'lavfi', '-i', 'sine=d=10', song)
  const assets: SavedAsset[] = [
    { id: 'film', name: '', kind: 'video', filePath: film, durationSec: 2, width: 90, height: 160 },
    { id: 'song', name: '', kind: 'audio', filePath: song, durationSec: 10, width: 0, height: 0 },
  ]
  const [lane, ...others] = sampleDocument([]).tracks
  if (!lane) throw new Error('The sample has lost its lanes.')
  const text = textSpec('Follow us', 96, 900)
  // At 30 frames a second the clips cover frames 0 to 59, 61 to 119 and 150 to 209, while the song
  // lasts until 300. The text from second 6 to 8 outlasts the last clip by a second.
  const scene: EditorScene = {
    version: 1,
    projectName: 'Red',
    tracks: [{ ...lane, id: 'top' }, lane, ...others],
    clips: [
      sampleClip('one', 0, 2),
      sampleClip('two', 61 / 30, 59 / 30),
      sampleClip('three', 5, 2),
      sampleClip('song', 0, 10, { trackId: 'a1', assetId: 'song' }),
      makeOverlayClip({ trackId: 'top', startSec: 6, durationSec: 2, text }, 720),
    ],
    assets,
  }
  const { id, dir = '' } = await invoke(page, 'create_project', { name: 'Red', parentPath: folder })
  await mkdir(join(dir, 'editor'), { recursive: true })
  await writeFile(join(dir, 'editor', 'scene.json'), JSON.stringify(scene))
  await signIn(app)
  await page.goto(new URL(`/projects/${id}/video-editor`, page.url()).href)
  await page.waitForSelector('[data-clip]')

  const told = () => page.$eval('[role=dialog] [role=alert]', (alert) => alert.textContent)
  await page.locator('text/Export').click()
  await page.waitForSelector('[role=dialog] [role=alert]')
  expect(await told()).toContain('black here: 00:02, 00:04-00:05, 00:07 to the end.')
  await page.keyboard.press('Escape')
  await page.waitForSelector('[role=dialog]', { hidden: true })
  const file = await exportVideo(app, 'red.mp4')
  // Pairs of start and end: a single black frame at 60, then 120 to 150, then 210 to 300. The text
  // doesn't shorten the last one.
  expect(await blackFrames(file)).toEqual([60, 61, 120, 150, 210, 300])

  await page.locator('text/Export').click()
  await page.locator('text/Close gaps').click()
  // Moved together, the clips last 60 + 59 + 60 = 179 frames, which is told as 00:06.
  await expect.poll(told).toContain('black here: 00:06 to the end.')
  await page.locator('text/End the sound with the picture').click()
  await expect.poll(told).toContain('Add a clip or photo there.') // only the text goes on
})
