/** Describes the device to the page's usage telemetry. */
export interface TelemetryInfo {
  appVersion: string
  /** "mac-silicon", "mac-intel", "windows", "linux", or the platform's own name. */
  platform: string
  osName: string
  osVersion: string
  deviceName: string
}

/** The analytics settings as the online service hands them out. */
export interface RemoteTelemetryConfig {
  posthogKey: string | null
  posthogHost: string | null
}

/** A failure in the page, for the host to report. */
export interface RendererErrorReport {
  /** Names the place and the kind of failure, in snake_case. */
  context: string
  name: string
  message: string
  stack?: string
  props?: Record<string, unknown>
}
