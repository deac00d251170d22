import { existsSync } from 'node:fs'
import { findBrowser } from '../../shell/findBrowser'

/** The user's own choice of a browser for TikTok. */
export const chosenChrome = () => process.env.TIKTOK_CHROME_PATH || null

/** The browser that opens accounts; undefined where it is missing. */
export function findChrome(chosen: string | null) {
  if (chosen === null) return findBrowser()
  return existsSync(chosen) ? chosen : undefined
}
