/*
 * Has the editor's assistant change a video by chat, with a small local server in place of the
 * language model. The server reads the request and the clips back out of the prompt and answers
 * with edits in JSON, mixed with the loose talk that real models add. The test then looks at the
 * exported sound and the saved scene. The requests build on one another: later ones speak of the
 * text made last or the clip that is selected, so their order can't be changed.
 */
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { dirname, join } from 'node:path'
import { json } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { z } from 'zod'
import type { EditorScene } from '../common/editor'
import { readEditPrompt } from '../common/editor/aiTimeline'
import { DEFAULT_TEXT_SPEC } from '../ui/areas/editor/document/overlays'
import { createTrack } from '../ui/areas/editor/document/tracks'
import { sampleClip, sampleDocument } from '../ui/areas/editor/gallery/sampleDocument'
import { invoke, startApplication } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { exportVideo } from './support/editorVideo'
import { signIn } from './support/signIn'

/**
 * Exactly one message is accepted, so whatever the model should know of earlier requests has to
 * stand in that prompt.
 */
const asked = z.object({ messages: z.tuple([z.object({ content: z.string() })]) })

/** A language model that does what the prompt teaches, and no more. */
const model = createServer(async (request, response) => {
  const { messages } = asked.parse(await json(request))
  const content = answerTo(messages[0].content)
  response.end(JSON.stringify({ choices: [{ message: { content } }] }))
})

const LENGTH_SEC = 6

function answerTo(prompt: string) {
  const { request, clips } = readEditPrompt(prompt)
  const red = { style: { color: '#ff0000' } }
  // Three films of 2 s each fill the 6 s. Together with closing the gaps, trimming the song and
  // fading it that makes six edits, the number that the test waits for.
  if (request === 'a 6 s ad with music') {
    const films = clips.filter(({ kind }) => kind === 'video')
    const song = clips.find(({ kind }) => kind === 'audio')?.id
    // The brackets in the thinking are there on purpose: they aren't the list of edits, and must
    // not be taken for it.
    return `<think>They want [a short ad].</think>${JSON.stringify([
      ...films.map(({ id }) => ({ op: 'trim', clipId: id, durationSec: LENGTH_SEC / 3 })),
      { op: 'closeGaps' },
      { op: 'trim', clipId: song, durationSec: LENGTH_SEC },
      { op: 'fade', clipId: song, outSec: 1.5 },
    ])}`
  }
  if (request === 'Add a title Summer and some music') {
    const title = { op: 'addText', content: 'Summer', preset: 'title', atSec: 0, durationSec: 2 }
    // Here bracketed words follow the list, and the sentence has to reach the user as a reply.
    return `${JSON.stringify([title])}\nI have no music [yet].`
  }
  // Takes the last "made" of its line, since the lookahead refuses one that is followed by
  // another. Without a match the id is undefined, and JSON.stringify leaves it out.
  const [, last] = /"made":"([^"]+)"(?!.*"made")/.exec(prompt) ?? []
  const [, selected] = /^SELECTED: (\S+)\./m.exec(prompt) ?? []
  if (request === 'no, in red, please') {
    return JSON.stringify([{ op: 'setText', clipId: last, ...red }])
  }
  if (request === 'this one too') {
    return JSON.stringify([{ op: 'setText', clipId: selected, ...red }])
  }
  return 'I can only edit.'
}

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  // The port is known once the server listens, and the application has to find the address in its
  // environment when it starts.
  await new Promise<void>((resolve) => model.listen(0, '127.0.0.1', resolve))
  const { port } = model.address() as AddressInfo
  vi.stubEnv('QUORVANE_ASSISTANT', `http://127.0.0.1:${port}/v1`)
  app = await startApplication()
  await signIn(app)
})
afterAll(async () => {
  await app.stop()
  model.close()
  vi.unstubAllEnvs()
})

test('an ad is made by asking, and each request goes on from the last', async () => {
  const { page, folder } = app
  const [film, song] = [join(folder, 'film.mp4'), join(folder, 'song.mp3')]
  await ffmpeg('-f', 'lavfi', '-i', 'color=white:s=90x160:r=30:d=4', ...x264, film)
  await ffmpeg('-f', 'lavfi', '-i', 'sine=440:d=180', song)
  const { id, dir = '' } = await invoke(page, 'create_project', { name: 'Ad', parentPath: folder })
  const size = { width: 90, height: 160 }
  // Starts with 12 s of film, a text that lies over it and 180 s of song, so the ad is shorter in
  // every part but the text.
  const scene: EditorScene = {
    version: 1,
    projectName: 'Ad',
    tracks: [{ ...createTrack('visual', 2), id: 'v0' }, ...sampleDocument([]).tracks],
    clips: [
      ...[0, 4, 8].map((sec) => sampleClip(`film${sec}`, sec, 4)),
      sampleClip('price', 2, 3, { assetId: '', trackId: 'v0', text: DEFAULT_TEXT_SPEC }),
      sampleClip('song', 0, 180, { trackId: 'a1', assetId: 'song' }),
    ],
    assets: [
      { id: 'film', name: 'film.mp4', kind: 'video', filePath: film, durationSec: 4, ...size },
      { id: 'song', name: 'song.mp3', kind: 'audio', filePath: song, durationSec: 180, ...size },
    ],
  }
  const sceneFile = join(dir, 'editor', 'scene.json')
  await mkdir(dirname(sceneFile), { recursive: true })
  await writeFile(sceneFile, JSON.stringify(scene))
  await page.goto(new URL(`/projects/${id}/video-editor`, page.url()).href)
  await page.locator('text/AI Generate').click()

  // Waits for a reply with these words anywhere in the list. A reply that is already there would
  // do as well, so a repeated one needs a look at the saved scene too.
  const ask = async (request: string, told: string) => {
    await page.locator('[placeholder="What should I change?"]').fill(request)
    await page.locator('button::-p-text(Send)').click()
    await page.waitForSelector(`li::-p-text(${told})`)
  }
  await ask('a 6 s ad with music', 'Applied 6 change')
  const file = await exportVideo(app, 'ad.mp4')
  // Mono with 1000 samples a second, each a float of 4 bytes, so 4000 bytes are one second.
  const sound = await ffmpeg('-i', file, '-map', 'a', '-ac', '1', '-ar', '1000', '-f', 'f32le', '-')
  // The highest of 50 samples, which are 50 ms from the given second on. A tone swings through
  // zero, so a single sample would say little.
  const loudest = (sec: number) =>
    Math.max(...Array.from({ length: 50 }, (_, at) => sound.readFloatLE(4 * (sec * 1000 + at))))
  expect(sound.length / 4000).toBeCloseTo(LENGTH_SEC, 1)
  // The fade runs from 4.5 to 6 s. At 5.9 s a straight fade has come down to 0.1 / 1.5, about a
  // fifteenth, well below the fifth that is allowed.
  expect(loudest(LENGTH_SEC - 0.1)).toBeLessThan(loudest(3) / 5)

  const colours = async () => {
    const { clips }: EditorScene = JSON.parse(await readFile(sceneFile, 'utf8'))
    // Clips without a text add nothing, so the list holds the price first and the new title after
    // it.
    return clips.flatMap(({ text }) => text?.color ?? [])
  }
  await ask('Add a title Summer and some music', 'Added text')
  await page.waitForSelector('li::-p-text(I have no music [yet].)')
  await ask('no, in red, please', 'Changed a text')
  await expect.poll(colours).toEqual(['#ffffff', '#ff0000'])
  // Selects the older text, so that 'this one' can't mean the title that was changed last.
  await page.click('[data-clip=price]')
  await ask('this one too', 'Changed a text')
  await expect.poll(colours).toEqual(['#ff0000', '#ff0000'])
  await ask('Sing me a song', 'I can only edit.')
})
