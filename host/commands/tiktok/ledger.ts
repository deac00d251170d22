import { join } from 'node:path'
import { z } from 'zod'
import { number, recordOf, textOrNull } from '../../../common/checks'
import type { UploadLedgerEntry } from '../../../common/tiktok'
import { keptRecord } from '../../lib/keptRecord'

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

/** What has become of each upload, by its job. It says whether a video may go out once more. */
export function uploadLedger(appDataDir: string) {
  const file = keptRecord<Ledger>(
    join(appDataDir, 'tiktok-upload-ledger.json'),
    recordOf(entry),
    {},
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

function withoutOldest(ledger: Ledger): Ledger {
  const newestFirst = Object.entries(ledger).sort(([, a], [, b]) => b.updatedAt - a.updatedAt)
  const isKept = ([, { updatedAt }]: [string, UploadLedgerEntry], index: number) =>
    index < FEWEST_KEPT || updatedAt > Date.now() - KEPT_MS
  return Object.fromEntries(newestFirst.filter(isKept))
}
