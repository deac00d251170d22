import http from 'node:http'
import https from 'node:https'
import { checkServerIdentity, TLSSocket } from 'node:tls'

const REAL_SITE = 'https://www.tiktok.com'
const LONGEST_ANSWER_MS = 10_000

/** Whether posts to this address reach no TikTok. */
export function isStandIn(site: string | null) {
  const { hostname } = new URL(site ?? REAL_SITE)
  return !`.${hostname}`.endsWith('.tiktok.com')
}

/** Whether the site says anything but that it can't serve anybody. Another address stands in for it. */
export function siteAnswers(site: string | null): Promise<boolean> {
  const { protocol, hostname, host, port } = new URL(site ?? REAL_SITE)
  const { request } = protocol === 'https:' ? https : http
  return new Promise((resolve) => {
    request({
      method: 'HEAD',
      // Browsers know where these are; some systems don't.
      hostname: hostname.endsWith('.localhost') ? '127.0.0.1' : hostname,
      port,
      headers: { Host: host },
      agent: false, // a connection from before may be dead
      signal: AbortSignal.timeout(LONGEST_ANSWER_MS),
      rejectUnauthorized: false, // a virus scanner may answer in between; nothing is sent or read
    })
      .on('response', (answer) => {
        resolve(isOf(hostname, answer.socket) && (answer.statusCode ?? 0) < 500)
        answer.destroy()
      })
      .on('error', () => resolve(false))
      .end()
  })
}

/** A network that wants a sign-in first answers for every site, but not in its name. */
const isOf = (hostname: string, socket: object) =>
  !(socket instanceof TLSSocket) ||
  checkServerIdentity(hostname, socket.getPeerCertificate()) === undefined
