/*
 * Makes videos the way a user does: drops clips on the pools of a canvas, types counts, presses
 * buttons, and then checks the files, the list on the page and what the service was told. The
 * tests share one application and one project and build on each other in order: numbers go on from
 * the videos of the test before, the voice file is made in one test and dropped again in the next,
 * and the usage events of the cancelled batch are read afterwards. Running one alone or moving it
 * changes what it finds. The last one quits the application.
 */
import { execFileSync } from 'node:child_process'
import { copyFile, mkdir, readdir, readFile, rename, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PoolItem, PoolKey } from '../common/videos'
import { invoke, startApplication } from './support/application'
import { click, ffmpeg, x264 } from './support/clips'
import { dropFiles } from './support/dropFiles'
import { holdVideosAfterNext } from './support/holdVideos'
import { PROJECT_NAME } from './support/project'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
let projectDir: string
let clips: string[]
beforeAll(async () => {
  app = await startApplication()
  const request = { name: PROJECT_NAME, parentPath: app.folder }
  projectDir = (await invoke(app.page, 'create_project', request)).dir as string
  // These two don't depend on each other, but the workflow is opened only after both, when there
  // is a session and there are clips to drop.
  await Promise.all([makeClips(), signIn(app)])
  await openWorkflow()
  await press('Got it')
})
afterAll(() => app.stop())

/** The user's own file of this name, outside the project. */
const source = (name: string) => join(app.folder, name)

async function makeClips() {
  await mkdir(source('June'))
  clips = ['beach', 'market', 'shop', 'street'].map((name) => source(`June/${name}.mp4`))
  // 90 × 160 has the shape of the finished 1080 × 1920, twelve times smaller, which keeps the
  // clips quick to make.
  const oneSecond = ['-f', 'lavfi', '-i', 'color=s=90x160:d=1']
  await Promise.all(clips.map((clip) => ffmpeg(...oneSecond, ...x264, clip)))
}

/**
 * Loads the page anew even if it is already there, which also drops listeners that a test has
 * added to it. The project is the first in the list; this run creates no other.
 */
async function openWorkflow() {
  const { page } = app
  const [project] = await invoke(page, 'list_projects')
  await page.goto(new URL(`/projects/${project?.id}/video-workflow`, page.url()).href)
  await page.waitForSelector('.react-flow__node[data-id=vOpen]')
}

/** Drops files on a pool; the view follows the keyboard there. */
async function drop(pool: PoolKey, ...files: string[]) {
  // Polled until it gives a point: focusing the pool's last button makes the view move, and as
  // long as that spot is off the screen or covered by something outside the canvas, the result is
  // false and it tries again.
  const place = await app.page.waitForFunction(
    (pool) => {
      const node = document.querySelector(`.react-flow__node[data-id=${pool}]`)
      const control = [...(node?.querySelectorAll('button') ?? [])].at(-1)
      control?.focus()
      const { x = -1, y = -1 } = control?.getBoundingClientRect() ?? {}
      const canvas = document.querySelector('.react-flow')
      return canvas?.contains(document.elementFromPoint(x + 5, y + 5)) && { x: x + 5, y: y + 5 }
    },
    {},
    pool,
  )
  await dropFiles(app.page, files, (await place.jsonValue()) as { x: number; y: number })
}

async function type(field: string, text: string) {
  const input = await app.page.waitForSelector(`input[aria-label="${field}"]`)
  // With the old value selected, the typed text replaces it rather than being added to it.
  await input?.evaluate((input) => (input as HTMLInputElement).select())
  await app.page.keyboard.type(text)
  await app.page.keyboard.press('Enter')
}

/**
 * Presses a button, wherever on the canvas it is, as soon as it can be pressed, and at once: a moment
 * later it may no longer be.
 */
async function press(text: string) {
  await app.page.waitForFunction(
    (text) => {
      // `aria-disabled` has to be ruled out as well, since a button that merely has this attribute
      // can still be clicked from a script.
      const buttons = document.querySelectorAll<HTMLButtonElement>(
        'button:not(:disabled, [aria-disabled=true])',
      )
      // Part of the label is enough, and the first match in the document wins: "Generate" also
      // finds "Generate 3 Videos".
      const button = [...buttons].find(({ textContent }) => textContent.includes(text))
      button?.click()
      return button !== undefined
    },
    {},
    text,
  )
}

const sees = (text: string) => app.page.waitForSelector(`::-p-text(${text})`)

const inProject = (path: string) => join(projectDir, path)
/**
 * Sorted as text, so `video_12.mp4` comes before `video_3.mp4`; what it is compared with must be
 * sorted the same way.
 */
const videos = async () => (await readdir(inProject('videos'))).sort()
const readJson = async (name: string) => JSON.parse(await readFile(inProject(name), 'utf8'))

/** The videos that the user is shown, each with its batch: 0 for the latest, 1 for all before it. */
const listedVideos = () =>
  app.page.$$eval('.react-flow__node[data-id=results] li', (rows) => {
    let batch = 0
    return rows.flatMap((row) => {
      const video = row.querySelector('button')?.title
      // A visible row without a video is a heading and begins the next batch; hidden rows don't
      // count. A video, a heading and another video give "0 …" and "1 …".
      if (!video && !row.ariaHidden) batch++
      return video ? `${batch} ${video}` : []
    })
  })
const inBatch = (batch: number, names: string[]) => names.map((name) => `${batch} ${name}`)

const clipStatuses = async () =>
  Object.values<PoolItem[]>(await readJson('media-pool.json')).flatMap((items) =>
    items.map(({ normalizeStatus }) => normalizeStatus),
  )

/** What the service was told of how the application is used. */
async function told() {
  const state = await readFile(join(app.userData, 'service/state.json'), 'utf8')
  // The pings come before the events in the text, which the patterns that look for an order rely
  // on.
  const [{ usagePings, telemetryEvents }] = JSON.parse(state).accounts
  return JSON.stringify([usagePings, telemetryEvents])
}

/** What a video is, as `ffprobe` tells it. */
function look(name: string) {
  const entries = ['-show_entries', 'stream=width,height,r_frame_rate:format=duration']
  const path = inProject(`videos/${name}`)
  // One line for each stream, then one for the duration. A sound track would add a line, so an
  // exact match also shows that there is none.
  return execFileSync('ffprobe', ['-v', 'error', ...entries, '-of', 'csv=p=0', path]).toString()
}

test('clips are dropped, videos asked for, and there they are', async () => {
  for (const pool of ['vOpen', 'vBody', 'vEnd'] as const) await drop(pool, ...clips)
  // Two in each of three sections, from clips of one second, give the 6.000000 seconds expected
  // below.
  for (const section of ['Intro', 'Body', 'Outro']) await type(section, '2')
  await type('Generate Videos', '3')
  await press('Generate 3 Videos')
  await sees('Output - 3 videos')

  const names = ['video_1.mp4', 'video_2.mp4', 'video_3.mp4']
  expect(await videos()).toEqual(names)
  for (const name of names) expect(look(name)).toBe('1080,1920,30/1\n6.000000\n')
  await expect
    .poll(() => readJson('workflow.json'))
    .toMatchObject({ stage: 'complete', completedCount: 3 })
  await expect.poll(listedVideos).toEqual(inBatch(0, names))
  await expect.poll(() => readdir(inProject('normalized/video'))).toEqual([])
  // Four clips in three pools are twelve items, all waiting again now that their normalized files
  // are gone.
  await expect.poll(clipStatuses).toEqual(Array(3 * clips.length).fill('pending'))
})

test('files that are there stay, and the next videos take the numbers after them', async () => {
  // The highest number of an `.mp4` here is 12, so the next is 13; the 70 belongs to a `.tmp` file
  // and doesn't count. Each file holds its own name, which shows at the end that none was
  // overwritten, `video_3.mp4` included.
  const own = ['video_3.mp4', 'video_12.mp4', 'video_70.mp4.tmp', 'clip.mp4']
  for (const name of own) await writeFile(inProject(`videos/${name}`), name)
  await press('Generate 3 Videos')
  const made = [13, 14, 15].map((number) => `video_${number}.mp4`)
  // The page orders by number, unlike `videos`, and leaves out the `.tmp` file.
  const earlier = ['clip.mp4', 'video_1.mp4', 'video_2.mp4', 'video_3.mp4', 'video_12.mp4']
  await expect.poll(listedVideos).toEqual([...inBatch(0, made), ...inBatch(1, earlier)])
  expect(await videos()).toEqual(['video_1.mp4', 'video_2.mp4', ...own, ...made].sort())
  for (const name of own) expect(await readFile(inProject(`videos/${name}`), 'utf8')).toBe(name)
})

test('with audio in one section only, the user learns where more is needed', async () => {
  const voice = source('voice.wav')
  await ffmpeg(...click(1), voice)
  await openWorkflow()
  await drop('aOpen', voice)
  await sees('Add audio to Body, Outro.')
})

test('cancelling after the first video keeps it and makes no further file', async () => {
  for (const pool of ['aBody', 'aEnd'] as const) await drop(pool, source('voice.wav'))
  const keepsSound = await app.page.waitForSelector('#workflow-keep-audio')
  await keepsSound?.evaluate((button) => (button as HTMLElement).click())
  holdVideosAfterNext()
  const before = await videos()
  await type('Generate Videos', '99') // as many as there can be
  // Cancels from within the page at the first progress, without a round trip to the test during
  // which more videos could be finished. The listener stays until the page is loaded again.
  await app.page.evaluate(() => {
    const cancel = () =>
      [...document.querySelectorAll('button')]
        .find(({ textContent }) => textContent === 'Cancel Generation')
        ?.click()
    api.on('ffmpeg:batch-progress', cancel)
  })
  await press('Generate')
  await sees('Cancelled - ')
  const made = (await videos()).filter((name) => !before.includes(name))
  expect(made).not.toEqual([])
  // Videos under way at that moment may still be finished, so the exact number is open; it just
  // has to be far from 99.
  expect(made.length).toBeLessThan(12)
  const latest = async () => (await listedVideos()).filter((video) => video.startsWith('0'))
  await expect.poll(async () => (await latest()).sort()).toEqual(inBatch(0, made))
  expect(await readdir(inProject('.tmp'))).toEqual([])
  await expect.poll(told).toContain('"via":"cancel"')
  await openWorkflow() // without what cancels
})

test('what the service is told of all this names neither the user’s things nor the session', async () => {
  // Needs the batches of the tests before: completed ones first, then the one that was cancelled.
  await expect.poll(told).toMatch(/"projects_video_workflow".*"video_completed".*"video_abandoned"/)
  const [project] = await invoke(app.page, 'list_projects')
  const token = await app.page.evaluate(() => api.secrets.load())
  const own = [project?.id, project?.name, token, app.folder, 'beach', 'Lan'] as string[]
  const text = await told()
  expect(own.filter((name) => text.includes(name))).toEqual([])
})

test('what an unplugged drive could not take is saved when it is back, and never lost unasked', async () => {
  const clip = source('June/new.mp4')
  await copyFile(source('June/shop.mp4'), clip)
  // Moving the folder away stands for unplugging the drive. The new clip lies outside it and can
  // still be read.
  await rename(projectDir, source('unplugged'))
  await drop('vOpen', clip)
  await sees('What you did last is kept')

  app.answers.messageBox.push(0, 1) // to quit, but not to lose anything
  // Counted from here, because boxes may have been shown before. Two more must follow, one for
  // each answer, and the ping then shows that the application still runs.
  const asked = app.callsOf('messageBox').length
  app.pressTrayItem('Thoát ứng dụng · Quit')
  await expect.poll(() => app.callsOf('messageBox')).toHaveLength(asked + 2)
  expect(await invoke(app.page, 'ping')).toBe('pong')

  await rename(source('unplugged'), projectDir)
  await sees('Everything is saved')
  expect(JSON.stringify(await readJson('media-pool.json'))).toContain('new.mp4')
})

test('a batch goes on until the user agrees to end it, and the service learns of that', async () => {
  await openWorkflow() // how many videos there can be was last asked while the drive was gone
  holdVideosAfterNext()
  // Not awaited yet: the listener has to be there before the button is pressed, or the first
  // progress could be missed.
  const rendered = app.page.evaluate(
    () => new Promise((resolve) => api.on('ffmpeg:batch-progress', resolve)),
  )
  await press('Generate')
  await rendered
  await app.page.locator('nav a[data-href="/projects"]').click()
  await sees('Your projects')
  await press('Lan')
  await app.page.locator('[role=menuitem]::-p-text(Log Out)').click()
  await sees('Video generation in progress will be cancelled')
  await press('Stay')
  expect(await app.page.evaluate(() => api.isBusy())).toBe(true)

  // The question may still be fading out over it.
  await app.page.$eval('nav a[data-href$="/video-workflow"]', (link) =>
    (link as HTMLElement).click(),
  )
  const results = await app.page.waitForSelector('.react-flow__node[data-id=results]')
  await expect.poll(() => results?.isIntersectingViewport()).toBe(true)

  await app.quit()
  expect(await readJson('workflow.json')).toMatchObject({ stage: 'processing' })
  // No brace may follow the properties, so this has to be the last event that was recorded.
  expect(await told()).toMatch(/"video_abandoned","props":{[^{]*"via":"quit"}[^{]*$/)
})
