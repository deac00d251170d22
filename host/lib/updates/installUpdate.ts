import { verify } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, mkdtemp, readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { pathToFileURL } from 'node:url'
import { createGunzip } from 'node:zlib'
import { Effect } from 'effect'
import { extract } from 'tar-fs'
import { download, type OnBytes } from '../download'
import { exists, removeIfPossible, removeQuietly } from '../files'
import { log } from '../log'
import { lastStderrLine } from '../media/errorOutput'
import { runOnItsOwn } from '../programs/runOnItsOwn'
import { tryIo } from '../tryIo'
import type { Release } from './newerRelease'

interface Place {
  updatesDir: string
  /** The public half of the key that releases are signed with, as PEM. */
  releaseKey: string
}

const ARCHIVE = 'release.part'

/** Whether an earlier install of a release is ready, or has failed to start. */
export async function wasInstalled(
  { version }: Release,
  updatesDir: string,
  outcome: '.ready' | '.failed',
) {
  const names = await readdir(updatesDir).catch(() => [])
  const ofVersion = names.filter((name) => name.startsWith(`${version}_`))
  const found = ofVersion.map((name) => exists(join(updatesDir, name, outcome)))
  return (await Promise.all(found)).includes(true)
}

/** Downloads a release into a folder of its own, and answers with that. */
export const fetchUpdate = Effect.fnUntraced(function* (
  release: Release,
  { updatesDir, releaseKey }: Place,
  onBytes: OnBytes,
) {
  const { version, file: url, bytes } = release
  const folder = yield* tryIo(async () => {
    await mkdir(updatesDir, { recursive: true })
    // Names are compared as versions, and a dash would make "1.0.0-beta" look newer than "1.0.0".
    return mkdtemp(join(updatesDir, `${version}_`))
  })
  const archive = join(folder, ARCHIVE)
  yield* Effect.gen(function* () {
    log.info('[updater] downloading', version)
    const { sha256 } = yield* download({ url, bytes }, archive, onBytes)
    if (!isSigned(release, sha256, releaseKey)) {
      return yield* Effect.fail(new Error(`Version ${version} has no valid signature.`))
    }
    yield* tryIo(() => pipeline(createReadStream(archive), createGunzip(), extract(folder)))
    yield* removeQuietly(archive)
  }).pipe(Effect.onError(() => removeQuietly(folder)))
  return folder
})

/** The version is signed too, or an old release could be passed off as a new one. */
const isSigned = ({ version, signature }: Release, sha256: string, key: string) =>
  verify(null, Buffer.from(`${version} ${sha256}`), key, Buffer.from(signature, 'base64'))

/** `scripts/start.cjs` takes a folder for an update once the file `.ready` is there. */
const SET_UP = `
  import(process.argv[1])
    .then(({ setUp }) => setUp())
    .then(() => fs.writeFileSync(process.argv[2], ''))`

/**
 * Has a release install its packages and build itself, which takes a minute. When the application
 * ends meanwhile, this goes on, and the next start uses the update. That of an installed copy is complete.
 */
export async function setUpUpdate(folder: string) {
  log.info('[updater] setting up', folder)
  const script = join(folder, 'scripts/setUp.mjs')
  const ready = join(folder, '.ready')
  if (!(await exists(script))) return writeFile(ready, '')
  const args = [pathToFileURL(script).href, ready]
  const output = join(folder, 'setUp.log')
  const code = await runOnItsOwn(process.execPath, ['-e', SET_UP, ...args], output)
  if (code === 0) return log.info('[updater] ready', folder)
  const reason = lastStderrLine(await readFile(output, 'utf8'))
  await removeIfPossible(folder)
  throw new Error(reason)
}
