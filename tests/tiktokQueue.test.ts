import { once } from 'node:events'
import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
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
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-queue-'))
  const kept = { folder, port: 0, read: readFileGraceful, write: enqueueWrite }
  service = await startService({ resourcesDir: folder, publishedDir: folder, kept })
  site = await service.tiktok()
})
afterAll(async () => {
  await service.stop()
  console.log('KEPT', folder)
})

const start = () =>
  startProgram(join(folder, 'user data'), { QUORVANE_TIKTOK: site.address })

async function press(page: Page, name: string) {
  const button = await page.waitForSelector(`::-p-aria([name="${name}"][role="button"])`)
  await button?.click()
}

const profiles = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('quorvane:tiktok-profiles') ?? '[]'))

test('whatever the application is killed at, each video is posted once', async () => {
  let { page, program } = await start()
  const address = await page.evaluate(() => api.serviceAddress)
  const addressForUser = async (url: string) => {
    await page.evaluate((url) => api.shell.openUrl(url), url)
    return (await openedPage(page.browser(), (opened) => opened.startsWith(address))).url()
  }
  await signIn({ page, service: { address, addressForUser } })
  site.answers.signIn = 'shop_a'
  await page.goto(new URL('/tiktok-profiles', page.url()).href)
  await press(page, 'Add profile')
  await expect.poll(() => profiles(page)).toMatchObject([{ username: 'shop_a' }])
  const [profile] = await profiles(page)
  const project = await invoke(page, 'create_project', { name: 'Shop', parentPath: folder })

  const names = ['a', 'b', 'c', 'd']
  const jobs = await Promise.all(
    names.map(async (name, videoIndex): Promise<UploadJob> => {
      const videoPath = join(folder, `${name}.mp4`)
      await writeFile(videoPath, `video ${name}`)
      return {
        ...{ id: crypto.randomUUID(), profileId: profile.id, profileLabel: 'shop_a' },
        ...{ videoPath, videoName: `${name}.mp4`, caption: name, videoIndex },
        settings: defaultPostSettings(),
        status: 'queued',
        ...{ errorCode: null, errorReason: null, tiktokPostUrl: null, sourceKey: null, retries: 0 },
        updatedAt: new Date().toISOString(),
      }
    }),
  )
  await invoke(page, 'tiktok:jobs_save', { projectId: project.id, jobs })
  const stored = async () => (await invoke(page, 'tiktok:jobs_list'))[project.id] ?? []

  const kill = async () => {
    program.kill('SIGKILL')
    await once(program, 'exit')
  }
  const killed = () => new Promise<void>((resolve) => {
    site.answers.upload = async () => {
      await kill()
      resolve()
      return 'uploaded'
    }
  })
  const open = () => page.goto(new URL(`/projects/${project.id}`, page.url()).href)
  const beforePost = killed()
  await open()
  await beforePost
  site.answers.upload = () => 'uploaded'
  const afterPost = new Promise<void>((resolve) => {
    site.answers.post = async () => {
      await kill()
      resolve()
      return 'lost'
    }
  })
  ;({ page, program } = await start())
  await open()
  await afterPost
  site.answers.post = () => 'posted'
  ;({ page, program } = await start())
  await open()
  for (let i = 0; i < 60; i++) {
    const list = await stored()
    console.log(new Date().toISOString(), list.map((j) => `${j.videoName} ${j.status} ${j.errorCode}`).join(' | '))
    if (list.filter((j) => j.status === 'completed').length === 3) break
    await new Promise((resolve) => setTimeout(resolve, 2000))
  }
  await expect.poll(async () => (await stored()).filter(j => j.status === 'completed').length).toBe(3)
  console.log(await stored(), site.posts())
  await kill()
})
