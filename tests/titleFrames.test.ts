/*
 * Renders titles with effects into a video and compares single frames with pictures of the editor
 * at the same moments. beforeAll makes the plain video and the layers that all runs share, and
 * each run gives the layers other effects. One JSON design goes to both the renderer and the
 * editor, and lookAt brings both results to the same small size and format, so that they can be
 * compared byte by byte.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { FREEFORM_EFFECTS } from '../common/titles/effects'
import type { HiddenPage } from '../host/shell/Shell'
import { bundle } from './support/bundle'
import { drawPng, ffmpeg, x264 } from './support/clips'
import { startHostAlone } from './support/host'

/**
 * The plain video and the editor both get this colour. If they differed, each frame would count as
 * changed.
 */
const BACKGROUND = '#5a7a9a'
const FPS = 30

let app: Awaited<ReturnType<typeof startHostAlone>>
let editor: HiddenPage
let layers: object[]
const file = (name: string) => join(app.folder, name)

beforeAll(async () => {
  app = await startHostAlone()
  editor = await app.hiddenPages.open('/overlay-capture.html', { width: 1080, height: 1920 })
  await editor.evaluate(await bundle('tests/support/titleEditor.tsx'))
  // 1.6 seconds are 48 frames, enough for the last one compared, 45. The colours are converted to
  // bt709 and also marked as such below, so that a reader turns them back in the same way.
  const colour = `color=${BACKGROUND}:s=54x96:r=${FPS}:d=1.6,scale=out_color_matrix=bt709`
  await ffmpeg('-f', 'lavfi', '-i', colour, ...x264, '-colorspace', 'bt709', file('plain.mp4'))

  const image = `data:image/png;base64,${(await drawPng('testsrc2=s=300x200')).toString('base64')}`
  const sale = { text: 'Chỉ hôm nay', background: '#111827', fontSize: 60 }
  layers = [
    { kind: 'box', x: 0.25, y: 0.1, width: 0.4, height: 0.08, background: '#e11d48', radius: 20 },
    { kind: 'image', x: 0.75, y: 0.12, width: 0.35, image },
    { text: '🔥 Giảm 50% 😳', y: 0.26, width: 0.8 },
    { text: 'ỆẪỘ', x: 0.22, y: 0.4, width: 0.4, strokeWidth: 10, fontSize: 120, lineHeight: 0.8 },
    { ...sale, x: 0.7, y: 0.42, width: 0.5, rotation: 30 },
    { kind: 'box', x: 0.28, y: 0.63, width: 0.4, height: 0.1, background: '#fff', shadow: true },
    { kind: 'image', x: 0.76, y: 0.66, width: 0.3, image, cropLeft: 0.3, cropTop: 0.2 },
    { kind: 'box', y: 0.86, width: 0.25, height: 0.05, rotation: 90, background: '#0f172a' },
  ]
})
afterAll(() => app.stop())

/** A picture of a video, so small that one pixel more or less on the way makes no great difference. */
const lookAt = (path: string, frame = 0) =>
  ffmpeg(
    ...['-i', path, '-frames:v', '1', '-f', 'rawvideo', '-pix_fmt', 'yuv444p'],
    ...['-vf', `select=eq(n\\,${frame}),scale=270:480:flags=area:out_color_matrix=bt709`, '-'],
  )

/** Until each effect has had its turn. */
const shifts = [...FREEFORM_EFFECTS.keys()].filter((index) => index % 5 === 0)

test.each(shifts)('a title moves in the video as it does in its editor: %i', async (shift) => {
  const moving = layers.map((layer, index) => {
    // The layers take effects in a row from shift on and begin again at the end: with 12 effects,
    // layer 3 at shift 10 gets 13 % 12 = 1. There are eight layers and the shifts are five apart,
    // so no effect is left out.
    const effect = FREEFORM_EFFECTS[(index + shift) % FREEFORM_EFFECTS.length]
    return { ...layer, id: `${index}`, duration: 1.5, effectIn: effect, effectOut: effect }
  })
  const design = JSON.stringify({ layers: moving })
  const [input_path, output_path] = [file('plain.mp4'), file('titled.mp4')]
  const config_b64 = Buffer.from(design).toString('base64')
  const input = { template_id: 'freeform', config_b64, input_path, output_path }
  const end = await app.invoke('render_thumbnail_overlay', { taskId: 'title', input })
  expect(end).toMatchObject({ success: true, error: null })

  // Frame 45 is at 1.5 seconds, where the duration of the layers ends.
  for (const frame of [0, 3, 8, 14, 25, 36, 44, 45]) {
    // The editor is one page, so the moments are shown and photographed one after another. The two
    // readings below only read files and may run together.
    await editor.evaluate(`module.showTitle(${design}, ${frame / FPS}, '${BACKGROUND}')`)
    await writeFile(file('editor.png'), await editor.takePicture())
    const [inVideo, inEditor] = await Promise.all([
      lookAt(output_path, frame),
      lookAt(file('editor.png')),
    ])
    // The bytes are three planes of 270 by 480, so position 129600 begins the second. A difference
    // of up to 90 of 255 is allowed for scaling and coding.
    const isOther = (shade: number, at: number) => Math.abs(shade - (inEditor[at] ?? 0)) > 90
    // -1 means that no byte differs too much. The frame stands on both sides so that a failure
    // tells which one it was.
    expect([frame, inVideo.findIndex(isOther)]).toEqual([frame, -1])
  }
})
