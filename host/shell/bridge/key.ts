import { hmac } from '@noble/hashes/hmac.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

/** The storage belongs to this origin alone; a cookie would go to the servers on all other ports. */
const STORED_KEY = 'quorvane-key'

/**
 * The address that opens the page brings the key behind its `#`, which browsers send nowhere; and
 * the route to go on at, when the page was lost.
 */
const given = new URLSearchParams(location.hash.slice(1))
let newKey = given.get('key')
if (newKey) history.replaceState(null, '', given.get('route') ?? '/')

/** Called when the host has accepted the key, so that an old address never replaces a good key. */
export function keepKey() {
  if (newKey) localStorage.setItem(STORED_KEY, newKey)
  newKey = null
}

/**
 * The host lets nobody reach the user's files but under signed addresses. The key itself never
 * travels, so a media address that ends up in a log or a stored record opens that one file only.
 */
export function signed(path: string) {
  const key = newKey ?? localStorage.getItem(STORED_KEY) ?? ''
  return `${path}?signature=${bytesToHex(hmac(sha256, utf8ToBytes(key), utf8ToBytes(path)))}`
}
