import { once } from 'node:events'
import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { defaultPostSettings, type UploadJob } from '../common/tiktok'
import { enqueueWrite, readFileGraceful } from '../host/lib/atomicFile'
import { startService } from '../service/service'
import { invoke } from './support/application'
import { openedPage } from './support/browser'
import { startProgram } from './support/program'
import { removeFolder } from './support/removeFolder'
import { signIn } from './support/signIn'

let folder: string
let service: Awaited<ReturnType<typeof startService>>
let site: Awaited<ReturnType<typeof service.tiktok>>
let app: Awaited<ReturnType<typeof startProgram>>

async function start(environment = {}) {
  const userData = join(folder, 'user data')
  app = await startProgram(userData, { QUORVANE_TIKTOK: site.address, ...environment })
}

async function kill() {
  app.program.kill('SIGKILL')
  await once(app.program, 'exit')
}

/** The site outlives the application, and so does what it knows. */
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-queue-'))
  const kept = { folder, port: 0, read: readFileGraceful, write: enqueueWrite }
  service = await startService({ resourcesDir: folder, publishedDir: folder, kept })
  site = await service.tiktok()
  await start()
})
afterAll(async () => {
  await kill()
  await service.stop()
  await removeFolder(folder)
})

async function addAccount(): Promise<{ id: string }> {
  const { page } = app
  const address = await page.evaluate(() => api.serviceAddress)
  const addressForUser = async (url: string) => {
    await page.evaluate((url) => api.shell.openUrl(url), url)
    return (await openedPage(page.browser(), (opened) => opened.startsWith(address))).url()
  }
  await signIn({ page, service: { address, addressForUser } })
  site.answers.signIn = 'shop_a'
  await page.goto(new URL('/tiktok-profiles', page.url()).href)
  await (await page.waitForSelector('::-p-aria([name="Add profile"][role="button"])'))?.click()
  const profiles = () =>
    page.evaluate(() => JSON.parse(localStorage.getItem('quorvane:tiktok-profiles') ?? '[]'))
  await expect.poll(profiles).toHaveLength(1)
  return (await profiles())[0]
}

async function aJob(name: string, profileId: string): Promise<UploadJob> {
  const videoPath = join(folder, name)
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

test('whenever the application is killed, each video is posted once', async () => {
  const { id: profileId } = await addAccount()
  const project = { name: 'Shop', parentPath: folder }
  const { id: projectId } = await invoke(app.page, 'create_project', project)
  const jobs = [await aJob('a.mp4', profileId), await aJob('b.mp4', profileId)]
  await invoke(app.page, 'tiktok:jobs_save', { projectId, jobs })
  const open = () => app.page.goto(new URL(`/projects/${projectId}`, app.page.url()).href)

  const killedBefore = new Promise<void>((resolve) => {
    site.answers.upload = () =>
      kill()
        .then(resolve)
        .then(() => 'uploaded' as const)
  })
  await open()
  await killedBefore
  site.answers.upload = () => 'uploaded'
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
  await start({ TZ: 'Pacific/Auckland' })
  await app.page.waitForSelector('::-p-text(2 videos wait for TikTok)')
  await app.page.locator('[data-sonner-toast] [data-action]').click()

  const ends = async () => {
    const { [projectId]: stored = [] } = await invoke(app.page, 'tiktok:jobs_list')
    return stored.map(({ videoName, status, errorCode }) => [videoName, errorCode ?? status])
  }
  await expect.poll(ends).toEqual([
    ['b.mp4', 'completed'],
    ['a.mp4', 'InterruptedAfterPost'],
  ])
  expect(site.posts().map(({ file }) => file.name)).toEqual(['b.mp4', 'a.mp4'])
})
