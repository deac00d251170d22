import { execFile } from 'node:child_process'
import { createHash } from 'node:crypto'
import { chmod, mkdir, rename, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { aborted, promisify } from 'node:util'
import type { AssetCheck, AssetProgress } from '../../../common/assets'
import type { SttLanguage } from '../../../common/speech'
import { exists } from '../../lib/files'
import { log } from '../../lib/log'
import { type AssetEntry, assetManifest, sttModelManifest, vadModel } from './assetManifest'

type OnProgress = (progress: AssetProgress) => void

/** Whether everything is there that the first start downloads. */
export async function checkAssets(assetsDir: string): Promise<AssetCheck> {
  const missing = await missingOf(assetManifest() ?? [], assetsDir)
  return { ready: missing.length === 0, missing: missing.map(({ rel }) => rel) }
}

/** Installs what is missing; the first failure ends the download and keeps what is installed. */
export async function downloadAssets(
  assetsDir: string,
  onProgress: OnProgress,
  signal?: AbortSignal,
) {
  const manifest = assetManifest()
  if (!manifest) return log.info('[assets] unsupported platform - nothing to download')
  const missing = await missingOf(manifest, assetsDir)
  if (missing.length === 0) return log.info('[assets] all assets already present')
  log.info('[assets] downloading', missing.length)
  await downloadAll(missing, assetsDir, onProgress, signal)
  log.info('[assets] all assets ready')
}

/** Installs what is missing of a speech model; the progress is that of all its files together. */
export async function downloadSttModel(
  assetsDir: string,
  language: SttLanguage,
  onProgress: OnProgress,
  signal?: AbortSignal,
) {
  const missing = await missingOf(sttModelManifest(language), assetsDir)
  const bytesOf = (entries: AssetEntry[]) => entries.reduce((sum, { bytes = 0 }) => sum + bytes, 0)
  const total = bytesOf(missing)
  const onModelProgress: OnProgress = (progress) => {
    const earlier = bytesOf(missing.slice(0, progress.index - 1))
    onProgress({ ...progress, received: earlier + progress.received, total })
  }
  await downloadAll(missing, assetsDir, total > 0 ? onModelProgress : onProgress, signal)
  log.info('[assets] stt model ready', language, missing.length)
}

/** Never fails: a voice is analysed without this model too. */
export async function downloadVadModel(assetsDir: string, signal: AbortSignal) {
  try {
    const missing = await missingOf([vadModel()], assetsDir)
    if (missing.length === 0) return
    await downloadAll(missing, assetsDir, () => {}, signal)
    log.info('[assets] vad model ready')
  } catch (error) {
    log.warn('[assets] vad model download failed', error)
  }
}

async function missingOf(entries: AssetEntry[], assetsDir: string) {
  const present = await Promise.all(entries.map(({ rel }) => exists(join(assetsDir, rel))))
  return entries.filter((_, index) => !present[index])
}

async function downloadAll(
  entries: AssetEntry[],
  assetsDir: string,
  onProgress: OnProgress,
  signal?: AbortSignal,
) {
  for (const [index, entry] of entries.entries()) {
    const target = join(assetsDir, entry.rel)
    const place = { file: entry.rel, index: index + 1, count: entries.length }
    await takeTurns(target, signal, async () => {
      if (await exists(target)) return // another download has just brought it
      await downloadOne(entry, target, (bytes) => onProgress({ ...bytes, ...place }), signal)
    })
  }
}

const running = new Map<string, Promise<void>>()

/** The same file may be asked for twice, as by a page that was loaded again during a download. */
async function takeTurns(
  target: string,
  signal: AbortSignal | undefined,
  work: () => Promise<void>,
) {
  for (let other = running.get(target); other; other = running.get(target)) {
    const end = other.catch(() => {})
    await (signal ? Promise.race([end, aborted(signal, end)]) : end)
    signal?.throwIfAborted()
  }
  const mine = work().finally(() => running.delete(target))
  running.set(target, mine)
  await mine
}

type OnBytes = (progress: Pick<AssetProgress, 'phase' | 'received' | 'total'>) => void

/** A file stands under its final name only when it is complete, verified and ready for use. */
async function downloadOne(
  entry: AssetEntry,
  target: string,
  onBytes: OnBytes,
  signal?: AbortSignal,
) {
  const { rel, sha256, executable } = entry
  const partial = `${target}.part`
  try {
    const digest = await fetchInto(partial, entry, onBytes, signal)
    if (digest !== sha256) {
      throw new Error(`Asset integrity check failed for ${rel}: expected ${sha256}, got ${digest}`)
    }
    if (executable) await makeRunnable(partial)
    await rename(partial, target)
  } catch (error) {
    await rm(partial, { force: true }).catch(() => {})
    throw error
  }
  log.info('[assets] installed', rel)
}

/** Answers with the digest of what has come. */
async function fetchInto(
  file: string,
  { rel, url, sha256 }: AssetEntry,
  onBytes: OnBytes,
  signal?: AbortSignal,
) {
  const hash = createHash('sha256')
  let received = 0
  let total = 0

  async function* passOn(body: ReadableStream<Uint8Array>) {
    for await (const chunk of body) {
      yield chunk // comes back when the chunk is written
      hash.update(chunk)
      received += chunk.length
      onBytes({ phase: 'download', received, total })
    }
  }

  try {
    if (!sha256) throw new Error('it has no published digest')
    await mkdir(dirname(file), { recursive: true })
    // Of a compressed answer, the length would be that of what travels.
    const response = await fetch(url, { signal, headers: { 'Accept-Encoding': 'identity' } })
    const { ok, body, status, statusText } = response
    if (!ok || !body) throw new Error(`${status} ${statusText}`)
    total = Number(response.headers.get('Content-Length'))
    await writeFile(file, passOn(body), { flush: true })
  } catch (error) {
    signal?.throwIfAborted()
    throw new Error(`Asset download failed for ${rel} (${reasonOf(error)})`, { cause: error })
  }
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
async function makeRunnable(program: string) {
  if (process.platform === 'win32') return
  await chmod(program, 0o755).catch(() => {})
  if (process.platform !== 'darwin') return
  // macOS refuses to start a program that is marked as coming from the internet.
  await promisify(execFile)('xattr', ['-cr', program]).catch(() => {})
}
