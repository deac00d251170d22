import { hmac } from '@noble/hashes/hmac.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js'
import { digestOf } from './session'

export type Seal = ReturnType<typeof createSeal>

/**
 * Signs texts, such as the id of an upload, so that nobody else can make such a key. The keys are
 * kept nowhere, and end with the service.
 */
export function createSeal() {
  const secret = randomBytes(32)
  const keyFor = (text: string) => `${text}.${bytesToHex(hmac(sha256, secret, utf8ToBytes(text)))}`
  return {
    keyFor,
    /** The text of a key that was made here; null for any other. */
    textOf(key: string) {
      const text = key.slice(0, Math.max(0, key.lastIndexOf('.')))
      // Digests, because the time to compare the keys themselves would tell how much of one is right.
      return digestOf(key) === digestOf(keyFor(text)) ? text : null
    },
  }
}
