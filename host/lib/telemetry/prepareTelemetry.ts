import { arch, release } from 'node:os'
import { version } from '../../../package.json'
import { setPostHogConfig, setTelemetryDeviceProps, setTelemetrySpoolDir } from './telemetry'
import { readCachedTelemetryConfig } from './telemetryConfigCache'

/** Takes up where the last run ended: its settings, and the reports that it could not send. */
export async function prepareTelemetry(appDataDir: string, isPackaged: boolean) {
  setTelemetryDeviceProps({
    app_version: version,
    os_platform: process.platform,
    os_release: release(),
    cpu_arch: arch(),
    shell_version: process.versions.node,
    is_packaged: isPackaged,
  })
  const analytics = await readCachedTelemetryConfig(appDataDir)
  if (analytics) setPostHogConfig(analytics.key, analytics.host)
  await setTelemetrySpoolDir(appDataDir)
}
