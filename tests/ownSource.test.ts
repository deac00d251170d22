/*
 * Makes one video and asks five operations of the host to write over it through a linked folder.
 * Four are given the path of the output and must refuse it; splitting into scenes forms the name
 * itself and must fail for that scene. The bytes read before the operations are compared at the
 * end, because a refusal alone does not prove that the file was left untouched.
 */
import { symlinkSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { click, ffmpeg, numberedPictures, x264 } from './support/clips'
import { startHostAlone } from './support/host'

let app: Awaited<ReturnType<typeof startHostAlone>>
beforeAll(async () => {
  app = await startHostAlone()
})
afterAll(() => app.stop())

const clip = {
  in_sec: 0,
  start_sec: 0,
  duration_sec: 0.5,
  speed: 1,
  fade_in_sec: 0,
  fade_out_sec: 0,
}

test('nothing replaces the file that it is made from, also under another path', async () => {
  // 230 letters and an ending of 14 characters make 244, which fits the usual limit of 255. A
  // second such ending would make 258 and no longer fit.
  const name = `${'a'.repeat(230)}-scene-001.mp4` // as its own first scene would be called
  const input_path = join(app.folder, name)
  await ffmpeg(...numberedPictures(0), ...click(0.8), ...x264, input_path)
  const before = await readFile(input_path)
  const sameFolder = join(app.folder, 'again')
  // The type matters on Windows alone, where a junction needs no special rights.
  symlinkSync(app.folder, sameFolder, 'junction')

  // This text differs from input_path but leads to the same file, so comparing the two paths as
  // text would not find the clash.
  const output_path = join(sameFolder, name)
  const clips = [{ ...clip, kind: 'audio' as const, input_path, audio: {} }]
  const segments = [input_path, input_path]
  const sources = { video_path: input_path, audio_path: input_path }
  const title = { template_id: 'tiktok-torn', config_b64: '', input_path }
  const taskId = 'task'
  const results = await Promise.all([
    app.invoke('editor_export', { taskId, input: { clips, output_path } }),
    app.invoke('concat_segments', { taskId, input: { segments, output_path } }),
    app.invoke('mux_audio_video', { taskId, input: { ...sources, output_path } }),
    app.invoke('render_thumbnail_overlay', { taskId, input: { ...title, output_path } }),
  ])
  const refused = { success: false, problem: 'REPLACES_SOURCE' }
  expect(results).toMatchObject(results.map(() => refused))

  // Without cuts the whole video is a single scene, hence one result.
  const split = { input_path, output_dir: sameFolder, cuts: [], mode: 'reencode' as const }
  const scenes = await app.invoke('scene_split', { taskId, input: split })
  expect(scenes.clips).toMatchObject([
    { success: false, error: expect.stringContaining('another name') },
  ])
  expect(before.equals(await readFile(input_path))).toBe(true)
})
