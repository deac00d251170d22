import { randomBytes } from 'node:crypto'
import { createRequire } from 'node:module'
import { PRODUCT_NAME } from '../../../common/product'
import { log } from '../../lib/log'
import type { Programs } from './programs'

/** Long enough to type the password of a locked storage. */
const LONGEST_WAIT_MS = 20_000

/** Prints the key of the named entry; the first time, that is the one on its input. */
const SCRIPT = `
try {
  const { Entry } = require(process.argv[1])
  const entry = new Entry(process.argv[2], process.argv[3], { linux: { store: 'secret-service' } })
  if (!entry.getPassword()) entry.setPassword(require('node:fs').readFileSync(0, 'utf8'))
  process.stdout.write(entry.getPassword())
} catch (error) {
  process.stderr.write(error.message)
  process.exitCode = 1
}`

/**
 * Finds the key of this data folder in the platform's protected storage, or null where there is
 * none. It asks from a process of its own, because a locked storage or a dead message bus would
 * hold up the whole application.
 */
export function createProtectedKey(programs: Programs, appDataDir: string) {
  let key: Promise<Buffer | null> | undefined

  async function ask() {
    const library = createRequire(import.meta.url).resolve('@napi-rs/keyring')
    const command = {
      program: process.execPath,
      args: ['-e', SCRIPT, library, PRODUCT_NAME, appDataDir],
      input: randomBytes(32).toString('base64'),
    }
    const { code, stdout, stderr } = await programs.run(command, { longestMs: LONGEST_WAIT_MS })
    if (code !== 0) throw new Error(stderr)
    return Buffer.from(stdout, 'base64')
  }

  return () => {
    key ??= ask().catch((error) => {
      log.warn('[secrets] the platform has no protected storage at hand:', (error as Error).message)
      return null
    })
    return key
  }
}
