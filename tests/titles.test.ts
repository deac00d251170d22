/*
 * Asks the host to lay titles over a short green video, without a window. The first test looks at
 * pixels of the result, while the second only wants the call to succeed when its settings are
 * useless. Both read the one input video and write to files of their own.
 */
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { drawPng, ffmpeg, x264 } from './support/clips'
import { startHostAlone } from './support/host'

let app: Awaited<ReturnType<typeof startHostAlone>>
let input_path: string
beforeAll(async () => {
  app = await startHostAlone()
  input_path = join(app.folder, 'video.mp4')
  await ffmpeg('-f', 'lavfi', '-i', 'color=green:s=54x96:r=10:d=1.5', ...x264, input_path)
})
afterAll(() => app.stop())

test('the page draws a title, which is laid over a video', async () => {
  const output_path = join(app.folder, 'titled.mp4')
  const config = JSON.stringify({ boxDurationSec: 0.1, title: 'Hè', bannerLine1: 'Sale' })
  const config_b64 = Buffer.from(config).toString('base64')
  const input = { template_id: 'tiktok-torn', config_b64, input_path, output_path }
  const result = await app.invoke('render_thumbnail_overlay', { taskId: 'title', input })
  expect(result).toMatchObject({ success: true, error: null })

  /** How red the middle of the box is; the box itself is black, what it hides is not. */
  const rednessAt = async (sec: number) => {
    // Cuts 2 by 2 pixels at 540, 1500 and averages them into one. In rgb24 its first byte is the
    // red that is returned.
    const pixel = ['-vf', 'crop=2:2:540:1500,scale=1:1,format=rgb24', '-frames:v', '1']
    const [red] = await ffmpeg('-ss', `${sec}`, '-i', output_path, ...pixel, '-f', 'rawvideo', '-')
    return red
  }
  // The box lasts 0.1 seconds, so it covers the spot at 0 and is gone at 1.3. The green video has
  // no red, so a high value comes from the title.
  expect(await rednessAt(0)).toBeLessThan(50)
  expect(await rednessAt(1.3)).toBeGreaterThan(180)
})

test('settings that can not be read leave the defaults, also with subtitles', async () => {
  const picture = await drawPng('color=red:s=20x20,format=rgba')
  const subtitle = { png_b64: picture.toString('base64'), x: 0, y: 0, start_sec: 0, end_sec: 1 }
  // The config '%' isn't base64, so no settings can be read from it.
  const input = {
    template_id: 'tiktok-torn',
    config_b64: '%',
    input_path,
    subtitles: [subtitle],
    output_path: join(app.folder, 'subtitled.mp4'),
  }
  const result = await app.invoke('render_thumbnail_overlay', { taskId: 'title', input })
  expect(result).toMatchObject({ success: true, error: null })
})
