import { join } from 'node:path'
import { z } from 'zod'
import { number, recordOf, textOrNull } from '../../../common/checks'
import type { UploadLedgerEntry } from '../../../common/tiktok'
import { isUnderWay, outcomeOf } from '../../../common/tiktok/outcome'
import { keptRecord } from '../../lib/keptRecord'
import type { DailyPosts } from './dailyPosts'
import type { UploadJobs } from './uploadJobs'

type Ledger = Record<string, UploadLedgerEntry>
type Phase = UploadLedgerEntry['phase']

export type UploadLedger = ReturnType<typeof uploadLedger>

const FEWEST_KEPT = 300
const KEPT_MS = 7 * 24 * 3600_000

const entry = z.object({
  phase: z.enum(['post_clicked', 'completed', 'failed', 'cancelled']),
  postUrl: textOrNull,
  updatedAt: number.catch(0),
})

interface OtherRecords {
  jobs: UploadJobs
  posts: DailyPosts
}

/** What has become of each upload, by its job. It says whether a video may go out once more. */
export function uploadLedger(appDataDir: string, others: OtherRecords) {
  const file = keptRecord<Ledger>(
    join(appDataDir, 'tiktok-upload-ledger.json'),
    recordOf(entry),
    {},
    { complete: async (lastGood) => withClicks(lastGood, await clicksIn(others)) },
  )
  const withPhase = (jobId: string, phase: Phase, postUrl: string | null) => (ledger: Ledger) =>
    withoutOldest({ ...ledger, [jobId]: { phase, postUrl, updatedAt: Date.now() } })

  return {
    read: file.read,
    /** Resolves when it is on the disk, and Post may be pressed. */
    noteClick: (jobId: string) => file.change(withPhase(jobId, 'post_clicked', null)),
    noteEnd: (jobId: string, phase: Exclude<Phase, 'post_clicked'>, postUrl: string | null) =>
      file.note(withPhase(jobId, phase, postUrl)),
  }
}

/** What else tells that Post was pressed, and when. */
async function clicksIn({ jobs, posts }: OtherRecords) {
  const clicks: [jobId: string, UploadLedgerEntry][] = []
  const add = (jobId: string, updatedAt: number) =>
    clicks.push([jobId, { phase: 'post_clicked', postUrl: null, updatedAt }])

  const counted = new Set<string>()
  for (const [day, byProfile] of Object.entries(await posts.read())) {
    for (const jobId of Object.values(byProfile).flat()) {
      counted.add(jobId)
      add(jobId, Date.parse(`${day}T00:00`))
    }
  }
  for (const job of Object.values(await jobs.read()).flat()) {
    const { id, status, tiktokPostUrl: postUrl } = job
    const updatedAt = Date.parse(job.updatedAt)
    // The page hears of a click a little later, or not at all while it is away.
    const isClicked = status === 'posting' || outcomeOf(job) === 'unsure'
    if (status === 'completed') clicks.push([id, { phase: status, postUrl, updatedAt }])
    else if (isClicked || (isUnderWay(job) && counted.has(id))) add(id, updatedAt)
  }
  return clicks
}

function withClicks(lastGood: Ledger, clicks: [string, UploadLedgerEntry][]) {
  const news = clicks.filter(([jobId, click]) => isNews(lastGood[jobId], click))
  return news.length > 0 ? { ...lastGood, ...Object.fromEntries(news) } : lastGood
}

/** What has failed may have been tried again since. Where in doubt, it was posted. */
const isNews = (known: UploadLedgerEntry | undefined, click: UploadLedgerEntry) =>
  !known ||
  (known.phase !== 'completed' &&
    (click.phase === 'completed' || !(known.updatedAt >= click.updatedAt)))

function withoutOldest(ledger: Ledger): Ledger {
  const newestFirst = Object.entries(ledger).sort(([, a], [, b]) => b.updatedAt - a.updatedAt)
  const isKept = ([, { updatedAt }]: [string, UploadLedgerEntry], index: number) =>
    index < FEWEST_KEPT || updatedAt > Date.now() - KEPT_MS
  return Object.fromEntries(newestFirst.filter(isKept))
}
