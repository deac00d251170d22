/** Describes the device to the page's usage telemetry. */
export interface TelemetryInfo {
  appVersion: string
  /** "mac-silicon", "mac-intel", "windows", "linux", or the platform's own name. */
  platform: string
  osName: string
  osVersion: string
  /** What kind of computer it is; the name that it has may be its user's. */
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
  /** Stays on this computer. */
  message: string
  stack?: string
  /** What `kindOfFailure` tells, where that is more than the name. */
  kind?: string
  props?: Record<string, unknown>
}
