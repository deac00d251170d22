/*
 * Puts two transparent films above an opaque one in an editor project, exports it and compares the
 * export with the preview. openEditor makes the films with ffmpeg and writes the scene straight to
 * the project's folder. The second test looks at the library of the editor that the first one left
 * open, so it can't run alone.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { DEFAULT_CLIP_TRANSFORM, type EditorScene } from '../common/editor'
import { createTrack } from '../ui/areas/editor/document/tracks'
import { sampleClip } from '../ui/areas/editor/gallery/sampleDocument'
import { invoke, startApplication } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { comparePreview, exportVideo } from './support/editorVideo'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await signIn(app)
})
afterAll(() => app.stop())

const SIZE = { width: 216, height: 384 }
const colour = (name: string) => `color=${name}:s=${SIZE.width}x${SIZE.height}:r=30:d=1`

/** A black ball that is less to be seen towards its edge, in white that isn't seen at all. */
const distance = 'hypot(X-108,Y-192)'
/**
 * Brightness is 16, black, within 100 pixels of the centre and 235, white, beyond. Alpha falls
 * from 255 in the centre to 130 at 50 pixels and to 0 from 102 on. If alpha were lost, the white
 * would show.
 */
const ball = `geq=lum='235-219*lt(${distance},100)':cb=128:cr=128:a='max(0,255-2.5*${distance})'`

/** The one below the others comes last. It doesn't tell how its colours are stored. */
const FILMS = {
  'ball.webm': [colour('white'), `format=yuva420p,${ball}`, '-c:v', 'libvpx-vp9'],
  'ball.mov': [colour('white'), `format=yuva444p,${ball}`, '-c:v', 'prores_ks'],
  'below.mp4': [colour('0x30b040'), 'null', ...x264],
}

async function openEditor() {
  const { page, folder } = app
  const { id, dir = '' } = await invoke(page, 'create_project', {
    name: 'Balls',
    parentPath: folder,
  })
  // Each entry is a source, a filter and then the codec's arguments. The name of the film also
  // serves as its id and as its file name.
  const assets = await Promise.all(
    Object.entries(FILMS).map(async ([name, [picture = '', filters = '', ...codec]]) => {
      const filePath = join(folder, name)
      await ffmpeg('-f', 'lavfi', '-i', picture, '-vf', filters, ...codec, filePath)
      return { id: name, name, kind: 'video' as const, filePath, durationSec: 1, ...SIZE }
    }),
  )
  // Each film gets a track with the film's own id, which is why one id serves for both trackId and
  // assetId below.
  const tracks = assets.map(({ id }, at) => ({ ...createTrack('visual', at), id }))
  const clips = assets.map(({ id }, at) => {
    // The first film gets y -480 and the second 480, so at half size one ball fills the upper half
    // and the other the lower. The third keeps the default place behind them.
    const place = { scale: 0.5, y: 960 * at - 480 }
    const transform = { ...DEFAULT_CLIP_TRANSFORM, ...(at < 2 && place) }
    return sampleClip(id, 0, 1, { trackId: id, assetId: id, transform })
  })
  const scene: EditorScene = { version: 1, projectName: 'Balls', tracks, clips, assets }
  await mkdir(join(dir, 'editor'), { recursive: true })
  // The scene is written before the page opens, so that the editor finds it.
  await writeFile(join(dir, 'editor', 'scene.json'), JSON.stringify(scene))
  await page.goto(new URL(`/projects/${id}/video-editor`, page.url()).href)
}

test('transparent films are seen as they are exported', async () => {
  await openEditor()
  const file = await exportVideo(app, 'balls.mp4')
  await comparePreview(app.page, file, 0, { width: 108, height: 192 }, (seen, exported) => {
    const apart = seen.map((value, at) => Math.abs(value - (exported[at] ?? 0)))
    // The values run from top to bottom, so the first half belongs to ball.webm and the second to
    // ball.mov, as in FILMS.
    const halves = [apart.subarray(0, apart.length / 2), apart.subarray(apart.length / 2)]
    return halves.flatMap((half, at) => {
      const average = half.reduce((sum, value) => sum + value) / half.length
      // An average of 7 in the first half reports ball.webm with 7. An empty list means that both
      // halves agree.
      return average < 5 ? [] : [{ film: Object.keys(FILMS)[at], apart: average }]
    })
  })
})

test('a small film has its colours in the library, too', async () => {
  // This runs in the page, so it can't use anything of the test. Drawing into a single pixel sums
  // up the picture, and slice drops its alpha.
  const colourOf = async (image: HTMLImageElement) => {
    await image.decode()
    const context = new OffscreenCanvas(1, 1).getContext('2d')
    context?.drawImage(image, 0, 0, 1, 1)
    return [...(context?.getImageData(0, 0, 1, 1).data ?? [])].slice(0, 3)
  }
  const picture = await app.page.waitForSelector('li:has([title="below.mp4"]) img')
  expect(await picture?.evaluate(colourOf)).toEqual(
    [0x30, 0xb0, 0x40].map((part) => expect.closeTo(part, -1)),
  )
})
