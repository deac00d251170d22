import http from 'node:http'
import https from 'node:https'

const REAL_SITE = 'https://www.tiktok.com'
const LONGEST_ANSWER_MS = 10_000

/** Whether the site says anything at all. Another address stands in for it. */
export function siteAnswers(site: string | null): Promise<boolean> {
  const { protocol, hostname, host, port } = new URL(site ?? REAL_SITE)
  const { request } = protocol === 'https:' ? https : http
  return new Promise((resolve) => {
    const asked = request({
      method: 'HEAD',
      // Browsers know where these are; some systems don't.
      hostname: hostname.endsWith('.localhost') ? '127.0.0.1' : hostname,
      port,
      headers: { Host: host },
      timeout: LONGEST_ANSWER_MS,
      rejectUnauthorized: false, // a virus scanner may answer in between; nothing is sent or read
    })
    asked
      .on('response', (answer) => {
        answer.resume()
        resolve(true)
      })
      .on('timeout', () => asked.destroy())
      .on('close', () => resolve(false))
      .on('error', () => resolve(false))
      .end()
  })
}
