/*
 * Tests how several computers share, through one project folder, which videos they have started.
 * Each `startedFrom` has its own data folder and so plays one computer.
 */
import { cp, mkdir, mkdtemp, readFile, rm, utimes, writeFile } from 'node:fs/promises'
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

/**
 * The form without a stage, as earlier versions wrote it. `at` is the present, since entries older
 * than 90 days are dropped on saving.
 */
const video = { at: Date.now(), key: 'a.mp4:1:1', username: 'shop' }
const posted = { ...video, stage: 'posted' as const }

test('each computer writes a file of its own, and earlier versions find all in one', async () => {
  const lan = startedFrom(join(folder, 'lan'))
  expect(await lan.read(project)).toMatchObject({ videos: {}, isShared: false })
  await lan.save(project, { a: posted })
  await cp(join(folder, 'lan'), join(folder, 'minh'), { recursive: true }) // as when a computer is set up
  const minh = startedFrom(join(folder, 'minh'))
  // The copied data folder must not make `minh` pass for `lan`: under the same name, this would
  // overwrite the file of `lan`.
  await minh.save(project, { b: { ...posted, stage: 'back' } })
  const { here, videos, isShared } = await lan.read(project)
  expect([videos[here], Object.keys(videos).length, isShared]).toEqual([{ a: posted }, 2, true])
  // The shared file has no stages: `back` turns into `isBack: true` and `posted` into false. The
  // second save has to keep the entry of the first.
  const earlier = await readFile(join(project, '.drafts/tiktok-started.json'), 'utf8')
  expect(JSON.parse(earlier).videos).toEqual({
    a: { ...video, isBack: false },
    b: { ...video, isBack: true },
  })
})

test('what was noted otherwise is understood, and nobody waits for a computer that is gone', async () => {
  const write = (name: string, text: string) => writeFile(join(project, '.drafts', name), text)
  const videos = { a: video, b: { ...video, isBack: true }, c: null }
  await write('tiktok-started.json', JSON.stringify({ videos }))
  const [damaged, gone] = [crypto.randomUUID(), crypto.randomUUID()]
  await write(`tiktok-started-${gone}.json`, JSON.stringify({ a: posted }))
  const long = new Date(Date.now() - 100 * 24 * 3600_000)
  // Set after writing, which would renew the time. At 100 days the file is past the limit of 7, so
  // the project doesn't count as shared, yet its videos are still listed.
  await utimes(join(project, '.drafts', `tiktok-started-${gone}.json`), long, long)
  const lan = startedFrom(join(folder, 'lan'))
  // Of the earlier file only `a` is left: `b` is back already, and the null of `c` doesn't spoil
  // the others.
  expect(await lan.read(project)).toMatchObject({
    videos: { [gone]: { a: posted } },
    isShared: false,
    earlier: { a: { ...video, stage: 'waiting' } },
  })
  await write(`tiktok-started-${damaged}.json`, '{"a":')
  // A damaged file gives no videos, but it was written just now, so its computer still counts.
  expect(await lan.read(project)).toMatchObject({ videos: { [damaged]: {} }, isShared: true })
})
