import { z } from 'zod'
import { text } from '../../../common/checks'
import { isNewer } from '../../../common/isNewer.mjs'
import { version as runningVersion } from '../../../package.json'
import { releaseAddress } from '../assets/assetManifest'

const LONGEST_ANSWER_MS = 30_000

const notes = z.union([text, z.array(z.object({ version: text, note: text.nullish() }))]).nullish()
export type ReleaseNotes = z.infer<typeof notes>

const release = z.object({
  version: text.regex(/^\d+\.\d+\.\d+(-[\w.]+)?$/),
  notes,
  /** The address of the archive, as seen from the feed. */
  file: text.default(''),
  /** The length of the archive. Earlier releases don't tell it. */
  bytes: z.int().positive().optional(),
  signature: text.default(''),
})
export type Release = z.infer<typeof release>

/** The release that is offered, unless it is no newer than the running application. */
export async function newerRelease(): Promise<Release | null> {
  const feed = releaseAddress('/releases/latest.json')
  const response = await fetch(feed, { signal: AbortSignal.timeout(LONGEST_ANSWER_MS) })
  if (!response.ok) throw new Error(`${feed} answered ${response.status}`)
  const latest = release.parse(await response.json())
  if (!isNewer(latest.version, runningVersion)) return null
  return { ...latest, file: new URL(latest.file, feed).href }
}
