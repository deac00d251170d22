/*
 * Checks that the scene editor shows a video just as it will be exported. Each case writes a
 * project draft with certain edits, exports the same edits through the split command, and compares
 * a screenshot of the editor with the exported clip. Both pictures are shrunk to 64 greys, so size
 * and small losses of encoding hardly count, while a wrong turn, flip or crop does.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { DEFAULT_SCENE_EDITS, type SceneEdits, toSplitEdits } from '../common/scenes/edits'
import { invoke, startApplication } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await signIn(app)
})
afterAll(() => app.stop())

/** The greys of a picture, in eight rows of eight. */
async function greysOf(path: string) {
  // Averages areas down to 8 by 8 and writes one raw byte per pixel to standard output, which
  // gives a list of 64 numbers.
  const small = ['-frames:v', '1', '-vf', 'scale=8:8:flags=area', '-pix_fmt', 'gray']
  return [...(await ffmpeg('-i', path, ...small, '-f', 'rawvideo', '-'))]
}

/** A new project that has this video with these edits. */
async function makeProject(name: string, path: string, edits: SceneEdits) {
  const request = { name, parentPath: app.folder }
  const { id, dir = '' } = await invoke(app.page, 'create_project', request)
  const videos = [{ path, baseName: name, cuts: null, edits }]
  // The draft is written to disk before the page opens the project, so the editor starts with
  // these edits without any clicks.
  await mkdir(join(dir, '.drafts'), { recursive: true })
  await writeFile(join(dir, '.drafts', 'scene.json'), JSON.stringify({ version: 1, videos }))
  return { id, dir }
}

/**
 * Fractions of the picture, reaching to 0.6 across and 0.9 down. The area lies off centre, so a
 * crop on the wrong side would show other greys.
 */
const crop = { x: 0.1, y: 0.3, width: 0.5, height: 0.6 }

/** No browser can play it. */
const mpeg4 = ['-c:v', 'mpeg4', '-q:v', '2']

test.each<[string, Partial<SceneEdits>, string[]]>([
  ['turned right and mirrored', { rotate: 90, flipH: true }, x264],
  ['cropped and turned left', { rotate: 270, crop, cropPreset: 'custom' }, x264],
  ['in a format that is not played here', { flipV: true }, mpeg4],
])('the editor shows the picture of the clip: %s', async (name, changes, format) => {
  const { page, folder } = app
  const video = join(folder, 'slope.mp4')
  // Every place has a grey of its own in each direction.
  const slope = "color=s=320x180:d=1,geq=lum='40+120*X/W+60*Y/H':cb=128:cr=128"
  await ffmpeg('-f', 'lavfi', '-i', slope, ...format, video)
  const edits = { ...DEFAULT_SCENE_EDITS, ...changes }
  const { id, dir } = await makeProject(name, video, edits)
  // Without cuts the whole video becomes a single clip, whose first picture is the one to match.
  const { clips } = await invoke(page, 'scene_split', {
    taskId: name,
    input: {
      input_path: video,
      output_dir: join(dir, 'edited-videos', name),
      cuts: [],
      mode: 'reencode',
      edits: toSplitEdits(edits),
    },
  })
  const greys = await greysOf(clips[0]?.path ?? '')

  await page.goto(new URL(`/projects/${id}/scene-workflow`, page.url()).href)
  const edit = await page.waitForSelector(
    '.react-flow__node[data-id=edit] button:not(:disabled, [aria-disabled=true])',
  )
  await edit?.evaluate((button) => (button as HTMLElement).click()) // wherever on the canvas it is
  const stage = await page.waitForSelector('[data-slot=stage]')
  const shown = async () => {
    await stage?.screenshot({ path: join(folder, 'stage.png') as `${string}.png` })
    return greysOf(join(folder, 'stage.png'))
  }
  // A precision of -1 allows each grey to be off by less than 5. Polling gives the stage time to
  // draw.
  await expect.poll(shown).toEqual(greys.map((grey) => expect.closeTo(grey, -1)))
})
