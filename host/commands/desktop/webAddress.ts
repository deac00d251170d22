import { homedir } from 'node:os'
import { join } from 'node:path'
import { exists } from '../../lib/files'
import { log } from '../../lib/log'
import type { Desktop } from '../../shell/Shell'

/** Opens a web address in the default browser; anything else is refused. */
export async function openUrl(desktop: Desktop, url: string) {
  const address = webAddress('shell:openUrl', url)
  if (address) await desktop.openUrl(address)
}

/** As `openUrl`, but in Google Chrome where it is installed. */
export async function openUrlInChrome(desktop: Desktop, url: string) {
  const address = webAddress('shell:openUrlInChrome', url)
  if (!address) return
  const browser = await openInChromeOrDefault(desktop, address)
  log.info(`[shell:openUrlInChrome] opened in ${browser}`)
}

/** The address in its normal form, which can never be taken for a program's switch. */
function webAddress(channel: string, text: string): string | null {
  const url = URL.canParse(text) ? new URL(text) : null
  if (!url) {
    log.warn(`[${channel}] blocked unparseable url`)
    return null
  }
  if (url.protocol !== 'http:' && url.protocol !== 'https:') {
    log.warn(`[${channel}] blocked non-http(s) scheme: ${url.protocol}`)
    return null
  }
  return url.href
}

/** Takes an address that has been checked. */
export async function openInChromeOrDefault(
  desktop: Desktop,
  address: string,
  candidates = chromeCandidates(),
): Promise<'chrome' | 'default'> {
  const chrome = await findChrome(candidates)
  if (chrome) {
    try {
      await desktop.openUrl(address, chrome)
      return 'chrome'
    } catch (error) {
      log.warn('[shell:openUrlInChrome] Chrome did not start', error)
    }
  }
  await desktop.openUrl(address)
  return 'default'
}

/** The places where Google Chrome is installed, the likeliest first. */
function chromeCandidates() {
  switch (process.platform) {
    case 'darwin':
      return ['/', homedir()].map((root) => join(root, 'Applications', 'Google Chrome.app'))
    case 'win32':
      return ['PROGRAMFILES', 'PROGRAMFILES(X86)', 'LOCALAPPDATA']
        .flatMap((name) => process.env[name] ?? [])
        .map((folder) => join(folder, 'Google', 'Chrome', 'Application', 'chrome.exe'))
    default:
      return [
        '/usr/bin/google-chrome',
        '/usr/bin/google-chrome-stable',
        '/opt/google/chrome/chrome',
      ]
  }
}

export async function findChrome(candidates = chromeCandidates()): Promise<string | null> {
  const found = await Promise.all(candidates.map(exists))
  return candidates[found.indexOf(true)] ?? null
}
