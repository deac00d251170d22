import { chmod } from 'node:fs/promises'
import { join } from 'node:path'
import { Cache, Effect, Semaphore } from 'effect'
import type { AssetCheck, AssetProgress } from '../../../common/assets'
import type { SttLanguage } from '../../../common/speech'
import { download } from '../download'
import { exists, moveFile, removeQuietly } from '../files'
import { log } from '../log'
import { runProgram } from '../programs/runProgram'
import { tryIo } from '../tryIo'
import { type AssetEntry, assetManifest, sttModelManifest } from './assetManifest'

type OnProgress = (progress: AssetProgress) => void

/** Whether everything is there that the first start downloads. */
export async function checkAssets(assetsDir: string): Promise<AssetCheck> {
  const missing = await missingOf(assetManifest() ?? [], assetsDir)
  return { ready: missing.length === 0, missing: missing.map(({ rel }) => rel) }
}

/** Installs what is missing; the first failure ends the download and keeps what is installed. */
export const downloadAssets = Effect.fnUntraced(function* (
  assetsDir: string,
  onProgress: OnProgress,
) {
  const manifest = assetManifest()
  if (!manifest) return log.info('[assets] unsupported platform - nothing to download')
  const missing = yield* Effect.promise(() => missingOf(manifest, assetsDir))
  if (missing.length === 0) return log.info('[assets] all assets already present')
  log.info('[assets] downloading', missing.length)
  yield* downloadAll(missing, assetsDir, onProgress)
  log.info('[assets] all assets ready')
})

/** Installs what is missing of a speech model; the progress is that of all its files together. */
export const downloadSttModel = Effect.fnUntraced(function* (
  assetsDir: string,
  language: SttLanguage,
  onProgress: OnProgress,
) {
  const missing = yield* Effect.promise(() => missingOf(sttModelManifest(language), assetsDir))
  const bytesOf = (entries: AssetEntry[]) => entries.reduce((sum, { bytes = 0 }) => sum + bytes, 0)
  const total = bytesOf(missing)
  const onModelProgress: OnProgress = (progress) => {
    const earlier = bytesOf(missing.slice(0, progress.index - 1))
    onProgress({ ...progress, received: earlier + progress.received, total })
  }
  yield* downloadAll(missing, assetsDir, total > 0 ? onModelProgress : onProgress)
  log.info('[assets] stt model ready', language, missing.length)
})

async function missingOf(entries: AssetEntry[], assetsDir: string) {
  const present = await Promise.all(entries.map(({ rel }) => exists(join(assetsDir, rel))))
  return entries.filter((_, index) => !present[index])
}

/** The same file may be asked for twice, as by a page that was loaded again during a download. */
const turns = Effect.runSync(
  Cache.make({ capacity: 100, lookup: (_target: string) => Semaphore.make(1) }),
)

const downloadAll = Effect.fnUntraced(function* (
  entries: AssetEntry[],
  assetsDir: string,
  onProgress: OnProgress,
) {
  for (const [index, entry] of entries.entries()) {
    const target = join(assetsDir, entry.rel)
    const place = { file: entry.rel, index: index + 1, count: entries.length }
    const turn = yield* Cache.get(turns, target)
    yield* turn.withPermit(
      downloadOne(entry, target, (bytes) => onProgress({ ...bytes, ...place })),
    )
  }
})

type OnBytes = (progress: Pick<AssetProgress, 'phase' | 'received' | 'total'>) => void

/** A file stands under its final name only when it is complete, verified and ready for use. */
const downloadOne = Effect.fnUntraced(function* (
  entry: AssetEntry,
  target: string,
  onBytes: OnBytes,
) {
  const { rel, sha256, executable } = entry
  if (yield* Effect.promise(() => exists(target))) return // another download has just brought it
  const partial = `${target}.part`
  const failed = (cause: Error) =>
    new Error(`Asset download failed for ${rel} (${cause.message})`, { cause })
  yield* Effect.gen(function* () {
    if (!sha256) return yield* Effect.fail(failed(new Error('it has no published digest')))
    const file = yield* download(entry, partial, (received, total) =>
      onBytes({ phase: 'download', received, total: total ?? 0 }),
    ).pipe(Effect.mapError(failed))
    onBytes({ phase: 'verify', received: file.bytes, total: file.bytes })
    if (file.sha256 !== sha256) {
      const difference = `expected ${sha256}, got ${file.sha256}`
      return yield* Effect.fail(new Error(`Asset integrity check failed for ${rel}: ${difference}`))
    }
    if (executable) yield* makeRunnable(partial)
    yield* tryIo(() => moveFile(partial, target))
  }).pipe(Effect.ensuring(removeQuietly(partial)))
  log.info('[assets] installed', rel)
})

/** What fails here shows when the program is started. */
const makeRunnable = Effect.fnUntraced(function* (program: string) {
  if (process.platform === 'win32') return
  yield* Effect.promise(() => chmod(program, 0o755).catch(() => {}))
  // macOS refuses to start a program that is marked as coming from the internet.
  if (process.platform === 'darwin') {
    yield* runProgram('xattr', ['-cr', program]).pipe(Effect.ignore)
  }
})
