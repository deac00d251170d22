import { hmac } from '@noble/hashes/hmac.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js'
import type { DeviceCheckResult, DeviceMessage } from '../common/online'
import { digestOf, randomText, type Session } from './session'

/** A computer that asked to be signed in. */
export interface DeviceLogin {
  /** Only that computer knows it, and gets its token for it. */
  code: string
  /** It shows this one, so that the user can type it elsewhere. */
  userCode: string
  /** Names the approval page, whose address other users of the computer may see. */
  pageId: string
  /** Shows that an answer comes from the approval page. */
  formToken: string
  /** Opens the approval page. The application gives it to its user's browser, and to nobody else. */
  pageKey?: string
  deviceName: string | null
  /** Milliseconds since the epoch. */
  expiresAt: number
  status: 'pending' | DeviceMessage['type']
  /** Whoever authorized it. */
  userId?: string
  /** When it first got its token. */
  signedInAt?: number
  tokenDigest?: string
}

export interface DeviceLoginsState {
  deviceLogins: DeviceLogin[]
  sessions: Session[]
}

export type DeviceLogins = ReturnType<typeof createDeviceLogins>

const VALID_MS = 30 * 60_000
/** The answer with the token may have been lost on its way. */
const TOKEN_REPEATED_MS = 30_000

/** Of codes that are typed into the page for them; with more, somebody could find one by trying. */
const MOST_WRONG_CODES = 20

/** None look alike, or are made into other letters by the usual ways to type Vietnamese. */
const USER_CODE_SIGNS = 'BCFGHJKLMNPQRSTVXZ23456789'

const newUserCode = () =>
  Array.from(
    crypto.getRandomValues(new Uint8Array(6)),
    (byte) => USER_CODE_SIGNS[byte % USER_CODE_SIGNS.length],
  ).join('')

export function createDeviceLogins(state: DeviceLoginsState) {
  const tokenKey = randomBytes(32)
  let wrongCodes = 0
  const waiting = new Map<string, Set<(message: DeviceMessage) => void>>()

  const valid = () => state.deviceLogins.filter(({ expiresAt }) => expiresAt > Date.now())

  /** Also one that has been answered, until its time is up. */
  const find = (key: 'code' | 'userCode' | 'pageId', value: string) =>
    valid().find((login) => login[key] === value)

  function update(login: DeviceLogin, change: Partial<DeviceLogin>) {
    state.deviceLogins = valid().map((other) =>
      other.code === login.code ? { ...other, ...change } : other,
    )
  }

  function settle(login: DeviceLogin, type: DeviceMessage['type'], change?: Partial<DeviceLogin>) {
    update(login, { ...change, status: type })
    for (const tell of waiting.get(login.code) ?? []) tell({ type })
  }

  const endSession = (login: DeviceLogin) =>
    state.sessions.filter(({ tokenDigest }) => tokenDigest !== login.tokenDigest)

  /** Stored nowhere, and yet the same for every check; after a restart another takes its place. */
  function tokenOf(login: DeviceLogin) {
    const token = bytesToHex(hmac(sha256, tokenKey, utf8ToBytes(login.code)))
    const tokenDigest = digestOf(token)
    if (tokenDigest !== login.tokenDigest) {
      const { userId = '', signedInAt = Date.now() } = login
      state.sessions = [...endSession(login), { tokenDigest, userId }]
      update(login, { tokenDigest, signedInAt })
    }
    return token
  }

  return {
    start(deviceName: string | null) {
      const login: DeviceLogin = {
        code: randomText(),
        userCode: newUserCode(),
        pageId: randomText(),
        formToken: randomText(),
        deviceName,
        expiresAt: Date.now() + VALID_MS,
        status: 'pending',
      }
      state.deviceLogins = [...valid(), login]
      return login
    },

    find,

    /** Only for the application itself, since every user of the computer can start a login. */
    pageKeyOf(login: DeviceLogin) {
      const { pageKey = randomText() } = login
      update(login, { pageKey })
      wrongCodes = 0
      return pageKey
    },

    /** A login whose page the application has opened, by the code that the user read there. */
    findTyped(userCode: string) {
      const login = find('userCode', userCode)
      if (login?.pageKey && wrongCodes < MOST_WRONG_CODES) return login
      wrongCodes++
      return null
    },

    /** What the waiting computer is told; null when there is nothing to wait for. */
    check(code: string): DeviceCheckResult | null {
      const login = find('code', code)
      if (login?.status === 'pending') return { status: 'pending', sessionToken: '' }
      if (login?.status !== 'authorized') return null
      const { signedInAt = Date.now() } = login
      if (Date.now() > signedInAt + TOKEN_REPEATED_MS) return null
      return { status: 'authorized', sessionToken: tokenOf(login) }
    },

    /** Answers a login that waits for it. */
    authorize: (login: DeviceLogin, userId: string) => settle(login, 'authorized', { userId }),
    deny: (login: DeviceLogin) => settle(login, 'denied'),

    /** The computer no longer waits, not even for a token that is on its way. */
    cancel(login: DeviceLogin) {
      state.sessions = endSession(login)
      settle(login, 'cancelled')
    },

    /** Tells the answer once it is there, until the returned function is called. */
    onAnswer(code: string, tell: (message: DeviceMessage) => void) {
      const { status } = find('code', code) ?? {}
      if (status && status !== 'pending') tell({ type: status })
      const listeners = waiting.get(code) ?? new Set()
      waiting.set(code, listeners.add(tell))
      return () => {
        listeners.delete(tell)
        if (listeners.size === 0) waiting.delete(code)
      }
    },
  }
}
