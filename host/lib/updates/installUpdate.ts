import { verify } from 'node:crypto'
import { mkdir, mkdtemp, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { Effect } from 'effect'
import { download } from '../download'
import { removeQuietly } from '../files'
import { log } from '../log'
import { lastStderrLine } from '../media/errorOutput'
import { type ProgramOptions, runProgram } from '../programs/runProgram'
import { tryIo } from '../tryIo'
import type { Release } from './newerRelease'

interface Place {
  updatesDir: string
  /** The public half of the key that releases are signed with, as PEM. */
  releaseKey: string
}

const ARCHIVE = 'release.part'

/** Runs in a process of its own, for the release brings its own way to be set up. */
const SET_UP = 'import(process.argv[1]).then(({ setUp }) => setUp())'

/**
 * Makes a release ready beside the running application, in a folder of its own. `scripts/start.cjs`
 * takes a folder for an update once the file `.ready` is there.
 */
export const installUpdate = Effect.fnUntraced(function* (
  release: Release,
  { updatesDir, releaseKey }: Place,
  onBytes: Parameters<typeof download>[2],
) {
  const { version } = release
  const folder = yield* tryIo(async () => {
    await mkdir(updatesDir, { recursive: true })
    return mkdtemp(join(updatesDir, `${version}-`))
  })
  const archive = join(folder, ARCHIVE)
  yield* Effect.gen(function* () {
    log.info('[updater] downloading', version)
    const { sha256 } = yield* download(release.file, archive, onBytes)
    if (!isSigned(release, sha256, releaseKey)) {
      return yield* Effect.fail(new Error(`Version ${version} has no valid signature.`))
    }
    log.info('[updater] setting up', version)
    yield* runToSuccess('tar', ['-xzf', ARCHIVE], { cwd: folder })
    yield* removeQuietly(archive)
    const setUp = pathToFileURL(join(folder, 'scripts/setUp.mjs')).href
    yield* runToSuccess(process.execPath, ['-e', SET_UP, setUp])
    yield* tryIo(() => writeFile(join(folder, '.ready'), ''))
    log.info('[updater] ready', version)
  }).pipe(Effect.onError(() => removeQuietly(folder)))
})

/** The version is signed too, or an old release could be passed off as a new one. */
const isSigned = ({ version, signature }: Release, sha256: string, key: string) =>
  verify(null, Buffer.from(`${version} ${sha256}`), key, Buffer.from(signature, 'base64'))

const runToSuccess = (program: string, args: string[], options?: ProgramOptions) =>
  runProgram(program, args, options).pipe(
    Effect.filterOrFail(
      ({ code }) => code === 0,
      ({ stderr }) => new Error(lastStderrLine(stderr)),
    ),
  )
