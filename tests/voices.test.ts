/*
 * Drives the running application through the voice workflow page and checks the requests the page
 * sends, the files that land in the project and the pools that these files join. One application,
 * project and sign-in serve all tests, and the later tests count on what the earlier ones left
 * behind, so they have to run in order. Each test calls openWorkflow, which empties the shared
 * record of requests, and then works the page mostly through press.
 */
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PoolItem } from '../common/videos'
import { invoke, startApplication } from './support/application'
import { ffmpeg } from './support/clips'
import { PROJECT_NAME } from './support/project'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
let projectDir: string

/** What the page has sent to the service for voices. */
let sent: { path: string; body: unknown }[] = []

beforeAll(async () => {
  app = await startApplication()
  const request = { name: PROJECT_NAME, parentPath: app.folder }
  projectDir = (await invoke(app.page, 'create_project', request)).dir as string
  await signIn(app)
  // Registered once for all tests: the handler reads `sent` anew at each request, so it goes on
  // working after openWorkflow has put a new array there. A URL that ends in /server/voice/batch
  // is noted as "batch"; other addresses and requests without a body are passed over.
  app.page.on('request', (request) => {
    const [, path] = request.url().split('/server/voice/')
    const body = request.postData()
    if (path && body) sent.push({ path, body: JSON.parse(body) })
  })
})
afterAll(() => app.stop())

async function openWorkflow() {
  const { page } = app
  sent = []
  const [project] = await invoke(page, 'list_projects')
  await page.goto(new URL(`/projects/${project?.id}/voice-workflow`, page.url()).href)
  await page.waitForSelector('.react-flow__node[data-id=voice]')
}

/** Presses what has this text, wherever on the canvas it is, as soon as it can be pressed. */
async function press(text: string) {
  // The search and the click happen in one run inside the page, so the control can't be redrawn
  // between them. While nothing matches, the result is false and the function is run again. The
  // text is handed over as an argument because code in the page can't see this scope.
  await app.page.waitForFunction(
    (text) => {
      const controls = document.querySelectorAll<HTMLElement>(
        'button:not(:disabled, [aria-disabled=true]), [role=menuitem], label',
      )
      const control = [...controls].find((each) =>
        [each, ...each.querySelectorAll('span')].some(({ textContent }) => textContent === text),
      )
      control?.click()
      return control !== undefined
    },
    {},
    text,
  )
}

/**
 * Reads the file from disk at each call, so that a poll sees changes written since the last one.
 * The names come in the order of the pool.
 */
async function poolOf(key: string): Promise<string[]> {
  const pools = JSON.parse(await readFile(join(projectDir, 'media-pool.json'), 'utf8'))
  return pools[key].map(({ fileName }: PoolItem) => fileName)
}

test('a text is read in a designed voice, and two presses put that into the videos', async () => {
  await openWorkflow()
  await press('Design your voice')
  await press('Female')
  await press('Elderly (over 55)')
  await app.page.locator('textarea').fill('Xin chào cả nhà')
  await press('Generate')
  await app.page.waitForSelector('button[aria-label^="Use this voice again"]')
  await press('Add to')
  await press('Import main audio')

  const body = { instruct: 'Female, Elderly', numStep: 32, speed: 1, text: 'Xin chào cả nhà' }
  // Comparing the whole list also proves that the two presses after "Generate" sent nothing more
  // to the voice service.
  expect(sent).toEqual([{ path: 'design', body }])
  const made = await readdir(join(projectDir, 'voices'))
  expect(made).toEqual([expect.stringMatching(/^voice_.*\.wav$/)])
  await expect.poll(() => poolOf('aBody')).toEqual(made)
})

test('thirty texts are read once although the answer is lost, and each goes to its section', async () => {
  await openWorkflow()
  await press('Many voices')
  // Nine clicks on the first button of a section take it from one box to ten, which over three
  // sections makes the thirty texts.
  await app.page.$$eval('section', (sections) => {
    for (const section of sections) {
      for (let box = 1; box < 10; box++) section.querySelector('button')?.click()
    }
  })
  const boxes = await app.page.$$('textarea')
  for (const [index, box] of boxes.entries()) await box.type(`Lời ${index + 10}`)

  // Passes the batch on to the service and then replaces its answer with a 502, so the voices are
  // ordered while the page has to believe that the submission failed.
  app.service.answerNext('/server/voice/batch', async (request) => {
    const { url, method, headers } = request
    await fetch(url, { method, headers, body: await request.text() })
    return new Response(null, { status: 502 })
  })
  await press('Create 30 voices')
  await app.page.waitForSelector('::-p-text(Submission failed - try again)')
  await press('Create 30 voices')
  await press('Add 30 voices to batch video')

  const [first, second] = sent.map(({ body }) => body as { items: { id: string }[] })
  expect(second).toEqual(first)
  const files = first?.items.map(({ id }) => `voice_${id}.wav`) ?? []
  await expect.poll(() => poolOf('aOpen')).toEqual(files.slice(0, 10))
  // The first entry of this pool is the designed voice from the test before, so the batch starts
  // at the second.
  await expect.poll(async () => (await poolOf('aBody')).slice(1)).toEqual(files.slice(10, 20))
  await expect.poll(() => poolOf('aEnd')).toEqual(files.slice(20))
  const service = JSON.parse(await readFile(join(app.userData, 'service/state.json'), 'utf8'))
  // One job for the designed voice and 30 for the batch make 31; a repeated batch taken as new
  // would make 61.
  expect(service.accounts[0].voiceJobs).toHaveLength(31)
})

test('a recording becomes a voice that the user keeps', async () => {
  const recording = join(app.folder, 'speech.wav')
  // The input is played once and then looped once more. The loop option applies to the input that
  // follows it, so it has to stand before -i.
  const twice = ['-stream_loop', '1', '-i', 'host/commands/voice/speechThenTone.ogg']
  await ffmpeg(...twice, recording)
  await openWorkflow()
  await press('One voice')
  await press('From your own voice')
  await press('Add voice')
  // The answer has to be waiting before the press that opens the dialog.
  app.answers.openDialog.push([recording])
  await press('Click to pick an audio or video file')

  // On a small laptop, with a title bar of the system's own.
  await app.page.setViewport({ width: 1280, height: 632 })
  await app.page.evaluate(() => document.documentElement.toggleAttribute('data-window-frame', true))
  await press('Voice') // the voices made above are in view
  await app.page.locator('[data-id=voice] textarea').fill('Xin chào, đây là giọng của tôi')
  // press would click the box even out of sight, so its place within the canvas is measured
  // separately.
  const seesTick = () =>
    app.page.$eval('[data-id=voice] [role=checkbox]', (tick) => {
      const canvas = document.querySelector('.react-flow')?.getBoundingClientRect()
      return tick.getBoundingClientRect().bottom < (canvas?.bottom ?? 0)
    })
  await expect.poll(seesTick).toBe(true)
  await press('I confirm the transcript above matches the sample audio')
  await press('Generate')

  await app.page.waitForSelector('button[aria-pressed=true]::-p-text(Your voice)')
  const paths = ['uploads/presign', 'clone', 'library/uploads/presign', 'library']
  expect(sent.map(({ path }) => path)).toEqual(paths)
  const isClip = (path: unknown) => /samples.*\.ref\.wav$/.test(String(path))
  await expect.poll(() => app.callsOf('trash').flat().some(isClip)).toBe(true)
})
