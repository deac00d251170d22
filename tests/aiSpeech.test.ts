import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { AI_SPEECH } from '../common/aiSpeech'
import type { EditorExportInput, ExportClip } from '../common/editor'
import type { ComboSpec } from '../common/videos'
import { UNCHANGED } from '../host/commands/scenes/segments'
import { click, ffmpeg, numberedPictures, x264 } from './support/clips'
import { startWithProject } from './support/project'

const SHOP = '© Áo thun Hè'
const SECS = 0.8

let app: Awaited<ReturnType<typeof startWithProject>>
beforeAll(async () => {
  app = await startWithProject()
  const { source } = app
  const sound = click(SECS)
  const film = [...numberedPictures(0), ...sound, ...x264, '-shortest']
  // The sources differ in this tag and in having pictures, not in their sound, so a result can
  // depend on nothing heard in them.
  const says = (copyright: string) => ['-metadata', `copyright=${copyright}`]
  await Promise.all([
    ffmpeg(...sound, ...says(AI_SPEECH), source('ai.wav')),
    ffmpeg(...sound, ...says(SHOP), source('own.wav')),
    ffmpeg(...film, ...says(AI_SPEECH), source('ai.mp4')),
    ffmpeg(...film, ...says(SHOP), source('own.mp4')),
  ])
  // Batches, joining and the picture for muxing take the normalized copies; the other commands
  // read the sources themselves.
  await app.normalize(['ai.wav', 'own.wav', 'ai.mp4', 'own.mp4'])
})
afterAll(() => app.stop())

async function copyrightOf(path: string) {
  const tags = await ffmpeg('-i', path, '-f', 'ffmetadata', '-')
  // The `m` flag lets the tag stand on any line of the output. Without such a line the result is
  // undefined, which is what the cases without a mark expect.
  return /^copyright=(.*)$/im.exec(String(tags))?.[1]
}

async function makeVideo(clips: string[], voices: string[], keepAudio = false) {
  // A fresh id names the batch, the spec, its signature and the output, so that no two videos of
  // these tests share a name.
  const id = randomUUID()
  const spec: ComboSpec = {
    id,
    video_segments: clips.map(app.normalized),
    audio_segments: voices.map(app.normalized),
    output_name: `${id}.mp4`,
    signature: id,
  }
  const [result] = await app.invoke('generate_batch', {
    batchId: id,
    specs: [spec],
    projectDir: app.projectDir,
    outputDir: join(app.projectDir, 'videos'),
    keepAudio,
    voiceAudio: voices.length > 0,
  })
  return result?.output_path ?? ''
}

/**
 * `given` replaces the default as a whole. A clip given just `{ visual: seen }` therefore has no
 * `audio`, which is how the muted film is made; to be both seen and heard it must name both.
 */
const clip = (name: string, given: Partial<ExportClip> = { audio: {} }): ExportClip => ({
  kind: name.endsWith('.wav') ? 'audio' : 'video',
  input_path: app.source(name),
  in_sec: 0,
  start_sec: 0,
  duration_sec: 0.5,
  speed: 1,
  fade_in_sec: 0,
  fade_out_sec: 0,
  ...given,
})
/**
 * Fills the 64 by 64 output: centred at 32, the picture reaches from 0 to 64 both ways.
 */
const seen = {
  draw_w: 64,
  draw_h: 64,
  center_x: 32,
  center_y: 32,
  rotation_deg: 0,
  opacity: 1,
  z_order: 0,
}

async function edit(format: EditorExportInput['format'], clips: ExportClip[]) {
  const output_path = join(app.folder, `${randomUUID()}.${format}`)
  const input = { clips, output_path, format, width: 64, height: 64 }
  return (await app.invoke('editor_export', { taskId: output_path, input })).output_path
}

async function split(mode: 'copy' | 'reencode', format: string, loop = 1) {
  const input = {
    input_path: app.source('ai.mp4'),
    output_dir: join(app.folder, randomUUID()),
    cuts: [],
    mode,
    format,
    edits: { ...UNCHANGED, loop },
  }
  // Without cuts the film stays one scene, so the first clip is the one to look at.
  return (await app.invoke('scene_split', { taskId: format, input })).clips[0]?.path ?? ''
}

const output = (name: string) => join(app.folder, `${randomUUID()}${name}`)

test('a video with a voice made by AI says so, also with a title', async () => {
  // The AI voice comes second, after one with other words, so looking at the first voice alone
  // would miss it. The mark then has to pass through a second command, which draws the title.
  const input_path = await makeVideo(['own.mp4', 'own.mp4'], ['own.wav', 'ai.wav'])
  const output_path = output('.mp4')
  const input = { template_id: 'tiktok-torn', config_b64: '', input_path, output_path }
  await app.invoke('render_thumbnail_overlay', { taskId: 'title', input })
  expect(await copyrightOf(output_path)).toBe(AI_SPEECH)
  const info = await app.invoke('probe_media', { filePath: output_path })
  expect(info).toMatchObject({ has_ai_speech: true })
})

// The rows hold functions because the table is built before `beforeAll` has run, when there is no
// `app` yet.
test.each<[string, string | undefined, make: () => Promise<string>]>([
  ['a voice over clips', AI_SPEECH, () => makeVideo(['own.mp4'], ['ai.wav'], true)],
  ['clips with such speech', AI_SPEECH, () => makeVideo(['own.mp4', 'ai.mp4'], [], true)],
  ['clips that are not heard', undefined, () => makeVideo(['ai.mp4'], ['own.wav'])],
  [
    'joined files',
    AI_SPEECH,
    async () => {
      // The marked file is the second, so copying the tags of the first would not do.
      const segments = ['own.mp4', 'ai.mp4'].map(app.normalized)
      const input = { segments, output_path: output('.mp4') }
      return (await app.invoke('concat_segments', { taskId: 'join', input })).output_path
    },
  ],
  [
    'a sound under a picture',
    AI_SPEECH,
    async () => {
      // The mark is on the sound alone; the picture brings the shop's words, which must not win.
      const [video_path, audio_path] = [app.normalized('own.mp4'), app.source('ai.wav')]
      const input = { video_path, audio_path, output_path: output('.mp4') }
      return (await app.invoke('mux_audio_video', { taskId: 'mux', input })).output_path
    },
  ],
  [
    'a part of a sound',
    AI_SPEECH,
    async () => {
      const input_path = app.source('ai.wav')
      const input = { input_path, output_path: output('.wav'), duration_seconds: 0.3 }
      return (await app.invoke('trim_audio', { taskId: 'trim', input })).output_path
    },
  ],
  ['a copied scene', AI_SPEECH, () => split('copy', 'mkv')],
  ['a repeated scene', AI_SPEECH, () => split('reencode', 'mov', 2)],
  [
    'a timeline with a voice',
    AI_SPEECH,
    () => edit('mov', [clip('own.mp4', { visual: seen, audio: {} }), clip('ai.wav')]),
  ],
  [
    'a timeline with a muted film',
    undefined,
    () => edit('mp4', [clip('ai.mp4', { visual: seen }), clip('own.wav')]),
  ],
  [
    'a sound of several, the first with words of the user',
    `${SHOP}. ${AI_SPEECH}`,
    () => edit('mp3', [clip('own.wav'), clip('ai.wav')]),
  ],
])('what is made of AI speech says so: %s', async (_, copyright, make) => {
  // `toBe` compares the whole tag. Where undefined is expected, even the shop's words from
  // `own.wav` must be absent.
  expect(await copyrightOf(await make())).toBe(copyright)
})
