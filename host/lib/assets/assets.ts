import { createHash } from 'node:crypto'
import { chmod, mkdir, rename, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Readable } from 'node:stream'
import type { ReadableStream } from 'node:stream/web'
import { Cache, type Duration, Effect, Semaphore } from 'effect'
import type { AssetCheck, AssetProgress } from '../../../common/assets'
import type { SttLanguage } from '../../../common/speech'
import { exists, removeQuietly } from '../files'
import { log } from '../log'
import { runProgram } from '../programs/runProgram'
import { tryIo } from '../tryIo'
import { type AssetEntry, assetManifest, sttModelManifest, vadModelManifest } from './assetManifest'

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

/** Never fails, also when it takes too long: a voice is analysed without this model too. */
export const downloadVadModel = (assetsDir: string, longest: Duration.Input) =>
  Effect.gen(function* () {
    const missing = yield* Effect.promise(() => missingOf(vadModelManifest(), assetsDir))
    if (missing.length === 0) return
    yield* downloadAll(missing, assetsDir, () => {})
    log.info('[assets] vad model ready')
  }).pipe(
    Effect.timeout(longest),
    Effect.catch((error) =>
      Effect.sync(() => log.warn('[assets] vad model download failed', error)),
    ),
  )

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
  if (yield* Effect.promise(() => exists(target))) return // another download has just brought it
  const { rel, sha256, executable } = entry
  const partial = `${target}.part`
  yield* Effect.tryPromise({
    try: (cancelled) =>
      whileHeard(cancelled, (signal, heard) =>
        fetchInto(
          partial,
          entry,
          (bytes) => {
            heard()
            onBytes(bytes)
          },
          signal,
        ),
      ),
    catch: (error) =>
      new Error(`Asset download failed for ${rel} (${reasonOf(error)})`, { cause: error }),
  }).pipe(
    Effect.filterOrFail(
      (digest) => digest === sha256,
      (digest) =>
        new Error(`Asset integrity check failed for ${rel}: expected ${sha256}, got ${digest}`),
    ),
    Effect.andThen(executable ? makeRunnable(partial) : Effect.void),
    Effect.andThen(tryIo(() => rename(partial, target))),
    Effect.ensuring(removeQuietly(partial)),
  )
  log.info('[assets] installed', rel)
})

const LONGEST_SILENCE_MS = 30_000

/** A server or a network may fall silent and yet keep the connection. `heard` gives it more time. */
async function whileHeard<Result>(
  cancelled: AbortSignal,
  work: (signal: AbortSignal, heard: () => void) => Promise<Result>,
) {
  const silent = new AbortController()
  const giveUp = () => silent.abort(new Error('no answer any more'))
  const silence = setTimeout(giveUp, LONGEST_SILENCE_MS)
  try {
    return await work(AbortSignal.any([cancelled, silent.signal]), () => silence.refresh())
  } finally {
    clearTimeout(silence)
  }
}

/** Answers with the digest of what has come. */
async function fetchInto(
  file: string,
  { url, sha256 }: AssetEntry,
  onBytes: OnBytes,
  signal: AbortSignal,
) {
  const hash = createHash('sha256')
  let received = 0
  let total = 0

  async function* passOn(body: ReadableStream) {
    // An aborted `fetch` may leave its reader waiting for ever, and with it the file open.
    for await (const chunk of Readable.fromWeb(body, { signal })) {
      yield chunk // comes back when the chunk is written
      hash.update(chunk)
      received += chunk.length
      onBytes({ phase: 'download', received, total })
    }
  }

  if (!sha256) throw new Error('it has no published digest')
  await mkdir(dirname(file), { recursive: true })
  // Of a compressed answer, the length would be that of what travels.
  const response = await fetch(url, { signal, headers: { 'Accept-Encoding': 'identity' } })
  const { ok, body, status, statusText } = response
  if (!ok || !body) throw new Error(`${status} ${statusText}`)
  total = Number(response.headers.get('Content-Length'))
  await writeFile(file, passOn(body as ReadableStream), { flush: true })
  onBytes({ phase: 'verify', received, total })
  return hash.digest('hex')
}

/** `fetch` itself only says that it failed, and keeps the reason in the cause. */
function reasonOf(error: unknown): string {
  if (!(error instanceof Error)) return String(error)
  if (error.cause) return reasonOf(error.cause)
  // A connection tried on several addresses has its reason in the code alone.
  return error.message || ('code' in error ? String(error.code) : error.name)
}

/** What fails here shows when the program is started. */
const makeRunnable = Effect.fnUntraced(function* (program: string) {
  if (process.platform === 'win32') return
  yield* Effect.promise(() => chmod(program, 0o755).catch(() => {}))
  // macOS refuses to start a program that is marked as coming from the internet.
  if (process.platform === 'darwin') {
    yield* runProgram('xattr', ['-cr', program]).pipe(Effect.ignore)
  }
})
