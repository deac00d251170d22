/*
 * Tests the records that outlast a run of the program: the upload ledger, the daily counts, the
 * job list and the plan. Each test gets an empty temporary folder, and building a record anew over
 * the same folder stands for a restart. Only `Date` is faked, so a test can move to another day
 * while file writes and real timers go on. Several tests spoil or edit a file by hand between two
 * reads, to see what a record makes of it.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defaultPostSettings, type UploadJob } from '../../../common/tiktok'
import { lastWritesDone } from '../../lib/atomicFile'
import { copyOf } from '../../lib/keptRecord'
import { dailyPosts } from './dailyPosts'
import { uploadLedger } from './ledger'
import { uploadJobs } from './uploadJobs'
import { uploadPlan } from './uploadPlan'

const DAY_MS = 24 * 3600_000

let folder: string
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-records-'))
  // The string names no zone, so this is noon in local time, and the five minutes added later stay
  // within the same day.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-05T12:00') })
})
afterEach(async () => {
  vi.useRealTimers()
  // A write that is still under way could put a file into the folder while it is being removed.
  await lastWritesDone()
  await rm(folder, { recursive: true })
})

const ledgerFile = () => join(folder, 'tiktok-upload-ledger.json')
/** As after a start: what it knows is on the disk. */
const ledgerIn = (dir: string) =>
  uploadLedger(dir, { jobs: uploadJobs(dir), posts: dailyPosts(dir) })
const stored = async (file: string) => JSON.parse(await readFile(file, 'utf8'))

// Windows takes the path for that of a file that isn't there.
test.skipIf(process.platform === 'win32')(
  'a ledger that cannot be read is not taken for an empty one',
  async () => {
    const out = join(folder, 'out of reach')
    await writeFile(out, 'a file where the folder was')
    // One ledger object serves the whole test, so a failed read must not be remembered: once the
    // folder is there, the same object has to read it.
    const ledger = ledgerIn(out)
    await expect(ledger.read()).rejects.toThrow()
    // Noting a click on top of entries that couldn't be read would replace them with this one
    // alone, so it has to fail as well.
    await expect(ledger.noteClick('job')).rejects.toThrow()
    await rm(out)
    await mkdir(out)
    const kept = { phase: 'post_clicked', postUrl: null, updatedAt: 1 }
    // `odd` has a phase the ledger doesn't know. It is dropped by itself and doesn't make the
    // whole file count as damaged.
    const text = JSON.stringify({ kept, odd: { phase: 'queued' } })
    await writeFile(join(out, 'tiktok-upload-ledger.json'), text)
    expect(await ledger.read()).toEqual({ kept })
  },
)

test('a damaged ledger is set aside', async () => {
  await writeFile(ledgerFile(), '{"job":')
  expect(await ledgerIn(folder).read()).toEqual({})
  // The spoiled file is renamed, not deleted, and reading writes no new ledger in its place.
  expect(await readdir(folder)).toEqual(['tiktok-upload-ledger.json.damaged'])
})

const aPost = (id: string) => ({
  id,
  profileId: 'shop',
  videoPath: `/${id}.mp4`,
  videoName: 'a.mp4',
  caption: '',
  settings: defaultPostSettings(),
})

/**
 * `updatedAt` comes from the faked clock at the moment of the call; `more` comes last and so wins
 * over the defaults.
 */
const aJob = (id: string, status: UploadJob['status'], more: Partial<UploadJob> = {}) => ({
  ...aPost(id),
  profileLabel: 'shop',
  videoIndex: 0,
  status,
  errorCode: null,
  errorReason: null,
  tiktokPostUrl: null,
  sourceKey: null,
  retries: 0,
  updatedAt: new Date().toISOString(),
  ...more,
})

test('of a damaged ledger, what may have been posted stays so', async () => {
  const url = 'https://example.com/1'
  const posts = dailyPosts(folder)
  const before = ledgerIn(folder)
  // An attempt that was counted for its day and then ended without a post. The count stays, so
  // later it looks like a click unless the failure is known, too.
  const fail = async (...jobs: string[]) => {
    for (const job of jobs) {
      await posts.record('shop', job)
      await before.noteEnd(job, 'failed', null)
    }
  }
  vi.setSystemTime('2026-03-04T12:00')
  await fail('refused', 'clicked again today')
  await before.noteEnd('posted', 'completed', url)
  vi.setSystemTime('2026-03-05T12:00')
  await fail('refused today', 'clicked again at once')
  vi.setSystemTime('2026-03-05T12:05')
  // `clicked again today` failed yesterday and is counted anew today, so its old failure no longer
  // holds.
  for (const job of ['clicked again today', 'clicked', 'withdrawn']) await posts.record('shop', job)
  await posts.withdraw('shop', 'withdrawn')
  // `uploading` and `withdrawn` have no count, and their status comes before the click. They are
  // missing from what is expected below, and `toEqual` would notice them.
  await uploadJobs(folder).save('project', [
    aJob('clicked again at once', 'uploading'),
    aJob('uploading', 'uploading'),
    aJob('posting', 'posting'),
    aJob('cut short', 'failed', { errorCode: 'InterruptedAfterPost' }),
    aJob('only in the list', 'completed', { tiktokPostUrl: url }),
    aJob('posted', 'posting'),
    aJob('withdrawn', 'uploading'),
  ])

  // Spoils the ledger, then reads it with a new one, which has to rebuild the entries from the
  // kept copy, the job list and the daily counts. A post's address is shown in place of its phase.
  const phases = async () => {
    await writeFile(ledgerFile(), '{"clicked":')
    const entries = Object.entries(await ledgerIn(folder).read())
    return Object.fromEntries(entries.map(([id, { phase, postUrl }]) => [id, postUrl ?? phase]))
  }
  const clicked = {
    'clicked again today': 'post_clicked',
    'clicked again at once': 'post_clicked',
    clicked: 'post_clicked',
    posting: 'post_clicked',
    'cut short': 'post_clicked',
    'only in the list': url,
  }
  const refused = { refused: 'failed', 'refused today': 'failed' }
  // With the copy, both refusals are still known, and `posted` has its address although the job
  // list only says `posting`.
  expect(await phases()).toEqual({ ...clicked, ...refused, posted: url })
  await lastWritesDone()
  // Without the copy, nothing tells a refused attempt from a click: both were counted. The
  // doubtful ones turn into `post_clicked`, so none is taken for unposted.
  await rm(copyOf(ledgerFile()))
  const unknown = { refused: 'post_clicked', 'refused today': 'post_clicked' }
  expect(await phases()).toEqual({ ...clicked, ...unknown, posted: 'post_clicked' })
})

test('a click counts only when it is on the disk; an end is remembered without it', async () => {
  const ledger = ledgerIn(folder)
  await ledger.noteClick('first')
  // The ledger is written under this name first. A folder of the same name makes each write fail.
  const blocked = `${ledgerFile()}.tmp`
  await mkdir(blocked) // nothing can be written, as on a full disk
  await expect(ledger.noteClick('second')).rejects.toThrow()
  await ledger.noteEnd('first', 'completed', 'https://example.com/1')
  expect(await ledger.read()).toMatchObject({ first: { phase: 'completed' } })
  expect(await ledger.read()).not.toHaveProperty('second')
  // The disk still says `post_clicked`. After a restart the post would count as perhaps made,
  // which is why a lost end does less harm than a lost click.
  expect(await stored(ledgerFile())).toMatchObject({ first: { phase: 'post_clicked' } })
})

test('the ledger keeps a week, and more where little was posted', async () => {
  const entries = (count: number, daysAgo: number) =>
    Array.from({ length: count }, (_, index) => [
      `${daysAgo}-${index}`,
      { phase: 'completed', postUrl: null, updatedAt: Date.now() - daysAgo * DAY_MS },
    ])
  // 200 entries of 30 days, 299 of 6 days and the new click make 500. Trimming leaves the 300 that
  // are younger than a week.
  await writeFile(
    ledgerFile(),
    JSON.stringify(Object.fromEntries([...entries(200, 30), ...entries(299, 6)])),
  )
  const ledger = ledgerIn(folder)
  await ledger.noteClick('new')
  const old = Object.keys(await ledger.read()).filter((id) => id.startsWith('30-'))
  expect(old).toHaveLength(0)
  expect(Object.keys(await ledger.read())).toHaveLength(300)
})

test('posts are counted by day and profile, each job once', async () => {
  const posts = dailyPosts(folder)
  for (const job of ['a', 'b', 'a']) await posts.record('shop', job)
  await posts.record('other', 'c')
  await posts.record('other', 'd')
  await posts.withdraw('other', 'd')
  expect(await posts.counts()).toEqual({ shop: 2, other: 1 })
  for (const day of [6, 7, 8]) {
    // Months count from 0, so 2 is March. Each step lands on a new local day, on which the counts
    // start empty.
    vi.setSystemTime(new Date(2026, 2, day))
    expect(await posts.counts()).toEqual({})
    await posts.record('shop', 'd')
  }
  const days = Object.keys(await stored(join(folder, 'tiktok-daily-quota.json')))
  // Four days were recorded, from 5 to 8 March; writing the last one dropped the first.
  expect(days).toEqual(['2026-03-06', '2026-03-07', '2026-03-08'])
})

test('a plan keeps each post once, in order, however old it is', async () => {
  // `createdAt` also names the video, so two entries with the same number are about the same file.
  const entry = (id: string, day: string, createdAt = 0) => ({
    ...aPost(id),
    day,
    createdAt,
    projectId: 'p',
    videoPath: `/${createdAt}.mp4`,
  })
  const entries = [
    entry('b', '2026-03-06', 2),
    entry('a', '2026-03-06', 1),
    entry('old', '2026-01-01'),
  ]
  // `twice` has another id than `a` but the same day and the same `/1.mp4`, so it isn't added.
  await uploadPlan(folder).add([...entries, { ...entry('twice', '2026-03-06', 1) }])
  const plan = uploadPlan(folder)
  const ids = async () => (await plan.read('p')).map(({ id }) => id)
  // The order is by day and then by `createdAt`, not by when they were added: `b` was given first
  // and comes last.
  expect(await ids()).toEqual(['old', 'a', 'b'])
  await plan.remove(['a'])
  expect(await ids()).toEqual(['old', 'b'])
  expect(await plan.read('other')).toEqual([])

  const file = join(folder, 'tiktok-upload-plan.json')
  const moved = (await readFile(file, 'utf8')).replaceAll('/2.mp4', '/moved.mp4')
  await writeFile(file, moved) // as when its project has another folder now
  // This plan has read the file before, so it must not answer from what it remembers.
  expect((await plan.read('p')).map(({ videoPath }) => videoPath)).toContain('/moved.mp4')
})
