import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { RemoteTelemetryConfig } from '../../../common/telemetry'
import { enqueueWrite } from '../atomicFile'
import { log } from '../log'
import { setPostHogConfig } from './telemetry'

/** The last analytics settings received, so that the next start need not wait for the sign-in. */
export interface TelemetryConfig {
  key: string
  host: string
}

const cacheFile = (appDataDir: string) => join(appDataDir, 'telemetry-config.json')

export async function readCachedTelemetryConfig(
  appDataDir: string,
): Promise<TelemetryConfig | null> {
  try {
    const { key, host } = JSON.parse(await readFile(cacheFile(appDataDir), 'utf8'))
    const usable = typeof key === 'string' && typeof host === 'string' && key && host
    return usable ? { key, host } : null
  } catch {
    return null
  }
}

export function writeCachedTelemetryConfig(appDataDir: string, config: TelemetryConfig) {
  return enqueueWrite(cacheFile(appDataDir), JSON.stringify(config))
}

/** Uses the settings that the online service gave the page, and keeps them for the next start. */
export async function setRemoteTelemetryConfig(
  appDataDir: string,
  { posthogKey, posthogHost }: RemoteTelemetryConfig,
) {
  setPostHogConfig(posthogKey, posthogHost)
  if (!posthogKey || posthogHost === null) return
  try {
    await writeCachedTelemetryConfig(appDataDir, { key: posthogKey, host: posthogHost })
  } catch (error) {
    log.warn('[telemetry] could not cache PostHog config', error)
  }
}
