import { z } from 'zod'
import { text } from '../../../common/checks'
import { isNewer } from '../../../common/isNewer.mjs'
import { version as runningVersion } from '../../../package.json'
import { releaseAddress } from '../assets/assetManifest'

const LONGEST_ANSWER_MS = 30_000

const notes = z.union([text, z.array(z.object({ version: text, note: text.nullish() }))]).nullish()
export type ReleaseNotes = z.infer<typeof notes>

const archive = z.object({
  /** Its address, as seen from the feed. */
  file: text.default(''),
  /** Its length: an archive without an end would fill the disk. */
  bytes: z.int().positive(),
  signature: text.default(''),
})

const feed = archive.extend({
  version: text.regex(/^\d+\.\d+\.\d+(-[\w.]+)?$/),
  notes,
  /** For installed copies; the other one has the sources. */
  windows: archive.optional(),
})
export type Release = Omit<z.infer<typeof feed>, 'windows'>

/** The release that is offered, unless it is no newer than the running application. */
export async function newerRelease(isInstalled: boolean): Promise<Release | null> {
  const address = releaseAddress('/releases/latest.json')
  const response = await fetch(address, { signal: AbortSignal.timeout(LONGEST_ANSWER_MS) })
  if (!response.ok) throw new Error(`${address} answered ${response.status}`)
  const { windows, ...latest } = feed.parse(await response.json())
  const archive = isInstalled ? windows : latest
  if (!archive || !isNewer(latest.version, runningVersion)) return null
  return { ...latest, ...archive, file: new URL(archive.file, address).href }
}
