import { cp, mkdir, mkdtemp, rename, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { startedFrom } from './startedVideos'

let folder: string
let project: string
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-started-'))
  project = join(folder, 'project')
  for (const name of ['lan', 'project/.drafts'])
    await mkdir(join(folder, name), { recursive: true })
})
afterEach(() => rm(folder, { recursive: true }))

const video = { at: 1, stage: 'posted' as const }

test('each computer writes a file of its own, and reads those of all', async () => {
  const lan = startedFrom(join(folder, 'lan'))
  await lan.save(project, { a: video })
  await cp(join(folder, 'lan'), join(folder, 'minh'), { recursive: true }) // as when a computer is set up
  const minh = startedFrom(join(folder, 'minh'))
  await minh.save(project, { b: video })
  const { here, videos } = await minh.read(project)
  expect([videos[here], Object.values(videos)]).toEqual([
    { b: video },
    expect.arrayContaining([{ a: video }, { b: video }]),
  ])

  await rename(join(folder, 'lan'), join(folder, 'lan moved'))
  const moved = await startedFrom(join(folder, 'lan moved')).read(project)
  expect(moved.videos[moved.here]).toEqual({ a: video })
})

test('the file of earlier versions still tells, and a damaged one keeps nothing back', async () => {
  const drafts = join(project, '.drafts')
  const videos = { a: { at: 1, username: 'shop' }, b: { at: 1, isBack: true }, c: null }
  await writeFile(join(drafts, 'tiktok-started.json'), JSON.stringify({ videos }))
  const other = crypto.randomUUID()
  await writeFile(join(drafts, `tiktok-started-${other}.json`), '{"a":')
  expect(await startedFrom(join(folder, 'lan')).read(project)).toMatchObject({
    videos: { [other]: {} },
    earlier: { a: { at: 1, username: 'shop', stage: 'waiting' } },
  })
})
