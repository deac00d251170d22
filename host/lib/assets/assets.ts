import { createHash } from 'node:crypto'
import { createReadStream, existsSync } from 'node:fs'
import { chmod, mkdir, readdir, stat, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Cache, Effect, Semaphore } from 'effect'
import type { AssetCheck, AssetProgress } from '../../../common/assets'
import type { SttLanguage } from '../../../common/speech'
import { download } from '../download'
import { AssetDownloadFailed } from '../errors'
import { exists, moveFile, removeIfPossible, removeQuietly } from '../files'
import { log } from '../log'
import { runProgram } from '../programs/runProgram'
import { tryIo } from '../tryIo'
import { type AssetEntry, assetManifest, sttModelManifest } from './assetManifest'
import type { ModelFolders } from './assetsPath'
import { downloadFailed } from './downloadFailed'

const PARTIAL = '.part'

type OnProgress = (progress: AssetProgress) => void

/** Whether everything is there that the application can't do without. */
export async function checkAssets(folders: ModelFolders): Promise<AssetCheck> {
  const missing = await missingOf(assetManifest() ?? [], folders)
  return { ready: missing.length === 0, missing: missing.map(({ rel }) => rel) }
}

/** Installs what is missing; the first failure ends the download and keeps what is installed. */
export const downloadAssets = Effect.fnUntraced(function* (
  folders: ModelFolders,
  onProgress: OnProgress,
) {
  const manifest = assetManifest()
  if (!manifest) return log.info('[assets] unsupported platform - nothing to download')
  const missing = yield* Effect.promise(() => missingOf(manifest, folders))
  if (missing.length === 0) return log.info('[assets] all assets already present')
  log.info('[assets] downloading', missing.length)
  const shipsAltered = missing.every(({ shipped }) =>
    existsSync(join(folders.resourcesDir, shipped)),
  )
  yield* installAll(missing, folders, onProgress).pipe(
    Effect.andThen(Effect.sync(() => log.info('[assets] all assets ready'))),
    // A damaged model keeps nobody out: only what needs it fails, and the next start tries again.
    Effect.catchIf(
      () => shipsAltered,
      (error) => Effect.sync(() => log.warn('[assets] going on with what ships', error)),
    ),
  )
})

/** Installs what is missing of a speech model; the progress is that of all its files together. */
export const downloadSttModel = Effect.fnUntraced(function* (
  folders: ModelFolders,
  language: SttLanguage,
  onProgress: OnProgress,
) {
  const missing = yield* Effect.promise(() => missingOf(sttModelManifest(language), folders))
  yield* installAll(missing, folders, overAll(missing, onProgress))
  log.info('[assets] stt model ready', language, missing.length)
})

export const bytesOf = (entries: AssetEntry[]) =>
  entries.reduce((sum, { bytes = 0 }) => sum + bytes, 0)

/** The progress of one file after the other as that of all together, where their lengths are known. */
export function overAll(entries: AssetEntry[], onProgress: OnProgress): OnProgress {
  const total = bytesOf(entries)
  if (total === 0) return onProgress
  return (progress) => {
    const earlier = bytesOf(entries.slice(0, progress.index - 1))
    onProgress({ ...progress, received: earlier + progress.received, total })
  }
}

/** Neither downloaded nor shipped. Hashing would hold up each start, so damage shows when a model is opened. */
async function missingOf(entries: AssetEntry[], { assetsDir, resourcesDir }: ModelFolders) {
  const isDownloaded = await Promise.all(entries.map(({ rel }) => exists(join(assetsDir, rel))))
  const ships = await Promise.all(
    entries.map(async ({ shipped, bytes }) => {
      const file = await stat(join(resourcesDir, shipped)).catch(() => null)
      return file !== null && file.size === bytes
    }),
  )
  // The files of a folder are only used together.
  const needed = new Set(entries.filter((_, index) => !ships[index]).map(({ rel }) => dirname(rel)))
  return entries.filter(({ rel }, index) => !isDownloaded[index] && needed.has(dirname(rel)))
}

/** When files that are as they were published were last changed, by their paths. */
const intact = new Map<string, number>()

/** How a file differs from the published one; null where it is the same. */
export async function differenceOf(file: string, { bytes, sha256 }: AssetEntry) {
  try {
    const { size, mtimeMs } = await stat(file)
    if (size !== bytes) return 'length'
    if (intact.get(file) === mtimeMs) return null // for hashing 100 MB takes up to 0.2 s
    const hash = createHash('sha256')
    for await (const chunk of createReadStream(file)) hash.update(chunk)
    if (hash.digest('hex') !== sha256) return 'content'
    intact.set(file, mtimeMs)
    return null
  } catch {
    return 'content' // it is missing, or its disk can't read it any more
  }
}

/** The same file may be asked for twice, as by a page that was loaded again during a download. */
const turns = Effect.runSync(
  Cache.make({ capacity: 100, lookup: (_target: string) => Semaphore.make(1) }),
)

export const installAll = Effect.fnUntraced(function* (
  entries: AssetEntry[],
  { assetsDir, resourcesDir }: ModelFolders,
  onProgress: OnProgress,
) {
  for (const [index, entry] of entries.entries()) {
    const target = join(assetsDir, entry.rel)
    const place = { file: entry.rel, index: index + 1, count: entries.length }
    const turn = yield* Cache.get(turns, target)
    const shipped = join(resourcesDir, entry.shipped)
    yield* turn.withPermit(
      install(entry, shipped, target, (bytes) => onProgress({ ...bytes, ...place })),
    )
  }
})

type OnBytes = (progress: Pick<AssetProgress, 'phase' | 'received' | 'total'>) => void

/** A file stands under its final name only when it is complete, verified and ready for use. */
const install = Effect.fnUntraced(function* (
  entry: AssetEntry,
  shipped: string,
  target: string,
  onBytes: OnBytes,
) {
  const isIntact = (file: string) =>
    Effect.promise(async () => (await differenceOf(file, entry)) === null)
  if (yield* isIntact(target)) return // another download has just brought it
  const partial = target + PARTIAL
  yield* Effect.gen(function* () {
    if (yield* isIntact(shipped)) yield* tryIo(() => copy(shipped, partial))
    else yield* fetchIntact(entry, partial, onBytes)
    if (entry.executable) yield* makeRunnable(partial)
    yield* tryIo(() => moveFile(partial, target))
  }).pipe(Effect.ensuring(removeQuietly(partial)))
  log.info('[assets] installed', entry.rel)
})

async function copy(from: string, to: string) {
  await mkdir(dirname(to), { recursive: true })
  await writeFile(to, createReadStream(from), { flush: true })
}

/** Asks one address after the other for a file, until one gives it. */
export const fetchIntact = ({ urls, ...entry }: AssetEntry, to: string, onBytes: OnBytes) =>
  urls
    .map((url) => fetchFrom(url, entry, to, onBytes))
    .reduce((attempt, next) => Effect.catchIf(attempt, isOfServer, () => next))

const fetchFrom = Effect.fnUntraced(function* (
  url: string,
  { rel, sha256, bytes }: Omit<AssetEntry, 'urls'>,
  to: string,
  onBytes: OnBytes,
) {
  const failed = (cause: Error) => {
    const { reason } = downloadFailed(cause)
    const message = `Asset download failed for ${rel} (${cause.message})`
    return new AssetDownloadFailed({ message, cause, reason })
  }
  if (!sha256) return yield* failed(new Error('it has no published digest'))
  const file = yield* download({ url, bytes }, to, (received, total) =>
    onBytes({ phase: 'download', received, total: total ?? 0 }),
  ).pipe(Effect.mapError(failed))
  onBytes({ phase: 'verify', received: file.bytes, total: file.bytes })
  if (file.sha256 !== sha256) {
    const message = `Asset integrity check failed for ${rel}: expected ${sha256}, got ${file.sha256}`
    return yield* new AssetDownloadFailed({ message, reason: 'damaged' })
  }
})

/** What the disk doesn't take comes from no other address. */
export const isOfServer = (error: Error) =>
  error instanceof AssetDownloadFailed && !['diskFull', 'notSaved'].includes(error.reason ?? '')

/** What fails here shows when the program is started. */
const makeRunnable = Effect.fnUntraced(function* (program: string) {
  if (process.platform === 'win32') return
  yield* Effect.promise(() => chmod(program, 0o755).catch(() => {}))
  // macOS refuses to start a program that is marked as coming from the internet.
  if (process.platform === 'darwin') {
    yield* runProgram('xattr', ['-cr', program]).pipe(Effect.ignore)
  }
})

/** Removes what a host that was killed had received of a file. */
export async function clearPartialDownloads(assetsDir: string) {
  const files = await readdir(assetsDir, { recursive: true }).catch(() => [])
  const partial = files.filter((file) => file.endsWith(PARTIAL))
  await Promise.all(partial.map((file) => removeIfPossible(join(assetsDir, file))))
}
