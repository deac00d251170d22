/*
 * Runs the application as a program of its own and checks that its upload queue survives being
 * killed and losing its connection. The program reaches the site through a line that can be cut
 * and opened again, while the service and the site live in the test process. start replaces app,
 * and kill leaves it pointing to a program that has ended, so app.page has to be read anew after a
 * restart. The second test builds on the first: it uses the account added there and counts the
 * posts of both.
 */
import { once } from 'node:events'
import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { defaultPostSettings, type TikTokProfile, type UploadJob } from '../common/tiktok'
import { enqueueWrite, readFileGraceful } from '../host/lib/atomicFile'
import { startService } from '../service/service'
import { invoke } from './support/application'
import { openedPage } from './support/browser'
import { makeLine } from './support/line'
import { startProgram } from './support/program'
import { removeFolder } from './support/removeFolder'
import { signIn } from './support/signIn'

let folder: string
let service: Awaited<ReturnType<typeof startService>>
let site: Awaited<ReturnType<typeof service.tiktok>>
let line: Awaited<ReturnType<typeof makeLine>>
let app: Awaited<ReturnType<typeof startProgram>>

async function start(environment = {}) {
  // The folder is the same at each start, so a restarted program finds the queue that the killed
  // one left.
  const userData = join(folder, 'user data')
  app = await startProgram(userData, { QUORVANE_TIKTOK: line.address, ...environment })
}

async function kill() {
  // SIGKILL can't be caught, so the program has no chance to save anything on its way out. Waiting
  // for the exit keeps two programs from using one folder at once.
  app.program.kill('SIGKILL')
  await once(app.program, 'exit')
}

/** The site outlives the application, and so does what it knows. */
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-queue-'))
  const kept = { folder, port: 0, read: readFileGraceful, write: enqueueWrite }
  service = await startService({ resourcesDir: folder, publishedDir: folder, kept })
  site = await service.tiktok()
  line = await makeLine(site.address)
  await start()
})
afterAll(async () => {
  await kill()
  line.cut()
  await service.stop()
  await removeFolder(folder)
})

async function addAccount() {
  const { page } = app
  const address = await page.evaluate(() => api.serviceAddress)
  const addressForUser = async (url: string) => {
    // The inner url is handed over as an argument, because the function runs in the page and can't
    // see variables of the test.
    await page.evaluate((url) => api.shell.openUrl(url), url)
    return (await openedPage(page.browser(), (opened) => opened.startsWith(address))).url()
  }
  await signIn({ page, service: { address, addressForUser } })
  site.answers.signIn = 'shop_a'
  await page.goto(new URL('/tiktok-profiles', page.url()).href)
  await (await page.waitForSelector('::-p-aria([name="Add profile"][role="button"])'))?.click()
  const first = async () => (await invoke(page, 'tiktok:profiles_list'))?.[0]
  // The poll waits until the account is stored but doesn't hand it over, hence the second reading
  // below.
  await expect.poll(first).toBeDefined()
  return (await first()) as TikTokProfile
}

async function aJob(name: string, profileId: string): Promise<UploadJob> {
  const videoPath = join(folder, name)
  // The content is the name, so the videos of these tests differ in their bytes, too.
  await writeFile(videoPath, name)
  return {
    id: crypto.randomUUID(),
    profileId,
    profileLabel: 'shop_a',
    videoPath,
    videoName: name,
    caption: '',
    settings: defaultPostSettings(),
    videoIndex: 0,
    status: 'queued',
    errorCode: null,
    errorReason: null,
    tiktokPostUrl: null,
    sourceKey: null,
    retries: 0,
    updatedAt: new Date().toISOString(),
  }
}

/**
 * Gives a pair for each stored job, with the error code in place of the status where there is one.
 * A project without jobs gives an empty list.
 */
const ends = async (projectId: string) => {
  const { [projectId]: stored = [] } = await invoke(app.page, 'tiktok:jobs_list')
  return stored.map(({ videoName, status, errorCode }) => [videoName, errorCode ?? status])
}

test('whenever the application is killed, each video is posted once', async () => {
  const { id: profileId } = await addAccount()
  const project = { name: 'Shop', parentPath: folder }
  const { id: projectId } = await invoke(app.page, 'create_project', project)
  const replaced = await aJob('lacks its new file.mp4', profileId)
  const jobs = [replaced, await aJob('a.mp4', profileId), await aJob('b.mp4', profileId)]
  await invoke(app.page, 'tiktok:jobs_save', { projectId, jobs })
  // The held video must not be posted: it is neither in the jobs nor in the posts expected at the
  // end.
  const held = [{ projectId, id: replaced.id }]
  await invoke(app.page, 'tiktok:held_note', { videos: held, isHeld: true })
  const open = () => app.page.goto(new URL(`/projects/${projectId}`, app.page.url()).href)

  // The first kill comes while a video is uploaded, before any post. The site answers only after
  // the program has ended, so the program never hears of it and has to upload again.
  const killedBefore = new Promise<void>((resolve) => {
    site.answers.upload = () =>
      kill()
        .then(resolve)
        .then(() => 'uploaded' as const)
  })
  await open()
  await killedBefore
  // Without this the next upload would kill the restarted program, too.
  site.answers.upload = () => 'uploaded'
  // The second kill comes when the post has reached the site but its answer hasn't reached the
  // program. Sending it again could post the video twice.
  const killedAfter = new Promise<void>((resolve) => {
    site.answers.post = () =>
      kill()
        .then(resolve)
        .then(() => 'lost' as const)
  })
  await start()
  await open()
  await killedAfter
  site.answers.post = () => 'posted'
  // The last start is in another time zone, and no project is opened. The queue goes on from the
  // message that is shown.
  await start({ TZ: 'Pacific/Auckland' })
  await app.page.waitForSelector('::-p-text(2 videos are waiting to be posted)')
  await app.page.locator('[data-sonner-toast] [data-action]').click()

  // The video whose post was cut off keeps InterruptedAfterPost and isn't sent again, while the
  // other one completes. Both lists run against the order in which the jobs were saved.
  await expect
    .poll(() => ends(projectId))
    .toEqual([
      ['b.mp4', 'completed'],
      ['a.mp4', 'InterruptedAfterPost'],
    ])
  expect(site.posts().map(({ file }) => file.name)).toEqual(['b.mp4', 'a.mp4'])
})

test('while the connection is away the queue waits, and then goes on by itself', async () => {
  const [profile] = (await invoke(app.page, 'tiktok:profiles_list')) ?? []
  const project = { name: 'Shop 2', parentPath: folder }
  const { id: projectId } = await invoke(app.page, 'create_project', project)
  const jobs = [await aJob('c.mp4', profile?.id ?? ''), await aJob('d.mp4', profile?.id ?? '')]
  await invoke(app.page, 'tiktok:jobs_save', { projectId, jobs })
  // The answer replaces itself before it cuts the line, so just the first upload is hit and the
  // later ones go through.
  site.answers.upload = () => {
    site.answers.upload = () => 'uploaded'
    line.cut()
    return 'uploaded'
  }
  const address = `/projects/${projectId}/tiktok-workflow`
  await app.page.goto(new URL(address, app.page.url()).href)
  // The line is opened only after the application has noticed that it is gone. Nothing is pressed
  // after that.
  await app.page.waitForSelector("::-p-text(TikTok can't be reached)")
  await line.open()
  await expect
    .poll(() => ends(projectId))
    .toEqual([
      ['d.mp4', 'completed'],
      ['c.mp4', 'completed'],
    ])
  const posted = site.posts().map(({ file }) => file.name)
  // The newest posts come first. Two from the first test and two from this one make four, so the
  // cut has doubled none.
  expect(posted.slice(0, 2)).toEqual(['d.mp4', 'c.mp4'])
  expect(posted).toHaveLength(4)
})
