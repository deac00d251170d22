import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { chmod, mkdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { readFileGraceful, writeFileAtomic } from '../../lib/atomicFile'
import { log } from '../../lib/log'
import type { Secrets } from '../Shell'

const CIPHER = 'aes-256-gcm'
const KEY_BYTES = 32
const IV_BYTES = 12
const TAG_BYTES = 16

/**
 * Keeps each secret in a file of its own, encrypted. `protectedKey` answers with the key from the
 * platform's protected storage, or null where there is none; then the key lies beside the secrets,
 * for this user's eyes only.
 */
export function createSecrets(
  appDataDir: string,
  protectedKey: () => Promise<Buffer | null>,
): Secrets {
  const folder = join(appDataDir, 'secrets')
  const keyFile = join(folder, 'key')
  const fileOf = (name: string) => join(folder, `${encodeURIComponent(name)}.secret`)

  const storedKey = async () => {
    const key = Buffer.from((await readFileGraceful(keyFile)) ?? '', 'base64')
    return key.length === KEY_BYTES ? key : null
  }

  async function makeStoredKey() {
    const key = randomBytes(KEY_BYTES)
    await writeFileAtomic(keyFile, key.toString('base64'))
    await chmod(keyFile, 0o600)
    return key
  }

  // One after another: the storage may wait for the user, and a sign-out must not be overtaken by
  // the sign-in before it.
  let last: Promise<unknown> = Promise.resolve()
  function inTurn<Result>(job: () => Promise<Result>): Promise<Result> {
    const result = last.then(job)
    last = result.catch(() => {})
    return result
  }

  async function protect(secret: string) {
    await mkdir(folder, { recursive: true, mode: 0o700 })
    return seal(secret, (await protectedKey()) ?? (await storedKey()) ?? (await makeStoredKey()))
  }

  /** The storage may have been missing when the secret was written, or be missing now. */
  async function reveal(sealed: string) {
    for (const findKey of [storedKey, protectedKey]) {
      const key = await findKey()
      const secret = key && unseal(sealed, key)
      if (secret !== null) return secret
    }
    return null
  }

  return {
    read: (name) =>
      inTurn(async () => {
        try {
          const sealed = await readFileGraceful(fileOf(name))
          if (sealed === null) return null
          const secret = await reveal(sealed)
          if (secret === null) log.warn(`[secrets] "${name}" can no longer be read`)
          return secret
        } catch (error) {
          log.warn(`[secrets] "${name}" could not be read`, error)
          return null
        }
      }),
    write: (name, secret) =>
      inTurn(async () => writeFileAtomic(fileOf(name), await protect(secret))),
    remove: (name) => inTurn(() => rm(fileOf(name), { force: true })),
    protect: (secret) => inTurn(() => protect(secret)),
    reveal: (sealed) => inTurn(() => reveal(sealed)),
    areProtected: async () => (await protectedKey()) !== null,
  }
}

function seal(secret: string, key: Buffer) {
  const iv = randomBytes(IV_BYTES)
  const cipher = createCipheriv(CIPHER, key, iv, { authTagLength: TAG_BYTES })
  const text = Buffer.concat([cipher.update(secret, 'utf8'), cipher.final()])
  return Buffer.concat([iv, cipher.getAuthTag(), text]).toString('base64')
}

/** Null when the key is another one or the text is damaged. */
function unseal(sealed: string, key: Buffer) {
  const bytes = Buffer.from(sealed, 'base64')
  const iv = bytes.subarray(0, IV_BYTES)
  const tag = bytes.subarray(IV_BYTES, IV_BYTES + TAG_BYTES)
  try {
    const decipher = createDecipheriv(CIPHER, key, iv, { authTagLength: TAG_BYTES })
    decipher.setAuthTag(tag)
    const text = decipher.update(bytes.subarray(IV_BYTES + TAG_BYTES))
    return Buffer.concat([text, decipher.final()]).toString('utf8')
  } catch {
    return null
  }
}
