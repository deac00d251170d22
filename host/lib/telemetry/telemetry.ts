import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { hostname, release, userInfo } from 'node:os'
import { join } from 'node:path'
import type { PostHog } from 'posthog-node/edge'
import { kindOfFailure } from '../../../common/errors'
import type { RendererErrorReport, TelemetryInfo } from '../../../common/telemetry'
import { writeFileAtomic } from '../atomicFile'
import { problemOf } from '../errors'
import { log } from '../log'
import { placesIn, tellable } from './tellable'

export type TelemetryProps = Record<string, unknown>

/** Goes with every report. */
export interface TelemetryDeviceProps {
  app_version: string
  os_platform: string
  os_release: string
  cpu_arch: string
  shell_version: string
  is_packaged: boolean
}

/** One report. `at` is its time, as ISO text. */
export type TelemetryEntry = { distinctId: string; properties: TelemetryProps; at: string } & (
  | { kind: 'event'; event: string }
  | { kind: 'exception'; name: string; message: string; places: string[] }
)

const DEFAULT_HOST = 'https://us.i.posthog.com'
const LONGEST_QUEUE = 50

type Names = Partial<Record<NodeJS.Platform, string>>
const OS_NAMES: Names = { darwin: 'macOS', win32: 'Windows', linux: 'Linux' }
const PLATFORMS: Names = {
  darwin: process.arch === 'arm64' ? 'mac-silicon' : 'mac-intel',
  win32: 'windows',
}

let config = { key: '', host: DEFAULT_HOST }
let client: Promise<PostHog> | null = null
let deviceProps: Partial<TelemetryDeviceProps> = {}

/** Reports that wait for a key, oldest first; the spool file keeps them over a restart. */
let queue: TelemetryEntry[] = []
let spoolFile: string | null = null
let saveIsDue = false
let lastSave = Promise.resolve()

/** Takes the settings of the environment, which hold until the online service sends its own. */
export function startTelemetry() {
  setPostHogConfig(process.env.POSTHOG_KEY ?? null, process.env.POSTHOG_HOST ?? null)
}

export function setTelemetryDeviceProps(props: TelemetryDeviceProps) {
  deviceProps = props
}

/** Without a key, reports wait; without a host, the current one stays. */
export function setPostHogConfig(key: string | null, host: string | null) {
  const next = { key: key ?? '', host: host ?? config.host }
  if (next.key !== config.key || next.host !== config.host) {
    client
      ?.then((dropped) => dropped.shutdown())
      .catch((error) => log.warn('[posthog] shutdown failed', error))
    client = null
    config = next
  }
  void sendWaiting()
}

/** Takes up the reports that earlier runs left behind, and keeps the waiting ones there from now on. */
export async function setTelemetrySpoolDir(folder: string) {
  const file = join(folder, 'telemetry-spool.json')
  const stored = await readSpool(file)
  const early = queue
  queue = [...stored, ...early].slice(-LONGEST_QUEUE)
  spoolFile = file
  if (early.length > 0) saveSpool()
  void sendWaiting()
}

/** Reports a failure, but not its text. Returns at once and never fails itself. */
export function captureError(event: string, thrown: unknown, props: TelemetryProps = {}) {
  const error = thrown instanceof Error ? thrown : new Error(String(thrown))
  const { name, message, stack } = error
  captureRendererError({ context: event, name, message, stack, kind: kindOfFailure(error), props })
}

export function captureRendererError(report: RendererErrorReport) {
  const { context, name, message, stack, kind = name, props = {} } = report
  const [, error_cause] = kind.split(' < ')
  void ship({
    kind: 'exception',
    name,
    message: kind,
    places: placesIn(stack),
    ...reportedNow({
      problem: problemOf({ message }),
      ...tellable(props),
      error_code: name,
      error_cause,
      error_event: context,
    }),
  })
}

/** Reports something that happened, under the same terms as `captureError`. */
export function captureEvent(event: string, props: TelemetryProps = {}) {
  void ship({ kind: 'event', event, ...reportedNow(tellable(props)) })
}

export function telemetryInfo(appVersion: string): TelemetryInfo {
  const osName = OS_NAMES[process.platform] ?? process.platform
  return {
    appVersion,
    platform: PLATFORMS[process.platform] ?? process.platform,
    osName,
    osVersion: release(),
    deviceName: osName,
  }
}

const reportedNow = (props: TelemetryProps) => ({
  distinctId: distinctId(),
  properties: { ...deviceProps, ...props },
  at: new Date().toISOString(),
})

function distinctId() {
  return createHash('sha256').update(`${hostname()}:${userName()}`).digest('hex').slice(0, 16)
}

function userName() {
  try {
    return userInfo().username
  } catch {
    return '' // in a container the user may have a number only
  }
}

async function ship(entry: TelemetryEntry) {
  const current = currentClient()
  if (!current) return spool(entry)
  try {
    const posthog = await current
    send(posthog, entry)
    await posthog.flush()
  } catch (error) {
    log.warn('[posthog] flush failed', error)
  }
}

/** Null while there is no key. The library is loaded with the first report that can be sent. */
function currentClient() {
  if (config.key) client ??= createClient(config.key, config.host)
  return client
}

async function createClient(key: string, host: string) {
  // The library's main build copies lines of this machine's source files into every exception.
  const { PostHog } = await import('posthog-node/edge')
  const posthog = new PostHog(key, { host, flushAt: 1, flushInterval: 0 })
  posthog.on('error', (error) => log.warn('[posthog] send failed', error))
  return posthog
}

function send(posthog: PostHog, entry: TelemetryEntry) {
  const { distinctId, properties } = entry
  if (entry.kind === 'event') {
    const timestamp = new Date(entry.at)
    posthog.capture({ distinctId, event: entry.event, properties, timestamp })
  } else {
    const { name, message, places } = entry
    const stack = [`${name}: ${message}`, ...places.map((place) => `    at ${place}`)].join('\n')
    posthog.captureException(Object.assign(new Error(message), { name, stack }), {
      distinctId,
      properties,
    })
  }
}

function spool(entry: TelemetryEntry) {
  queue = [...queue, entry].slice(-LONGEST_QUEUE)
  saveSpool()
  log.info(`[posthog] no key yet, spooled ${entry.kind} (${queue.length} waiting)`)
}

async function sendWaiting() {
  const current = queue.length > 0 && currentClient()
  if (!current) return
  try {
    const posthog = await current
    const waiting = queue
    queue = []
    saveSpool()
    for (const entry of waiting) {
      const properties = { ...entry.properties, replayed: true, occurred_at: entry.at }
      send(posthog, { ...entry, properties })
    }
    await posthog.flush()
  } catch (error) {
    log.warn('[posthog] flush failed', error)
  }
}

async function readSpool(file: string): Promise<TelemetryEntry[]> {
  try {
    const stored = JSON.parse(await readFile(file, 'utf8'))
    // Those of an earlier version still have their texts.
    return Array.isArray(stored) ? stored.filter(({ places, event }) => places ?? event) : []
  } catch {
    return []
  }
}

/** One write at a time; a write that has not begun yet carries all changes made until then. */
function saveSpool() {
  const file = spoolFile
  if (!file || saveIsDue) return
  saveIsDue = true
  lastSave = lastSave
    .then(() => {
      saveIsDue = false
      return writeFileAtomic(file, JSON.stringify(queue))
    })
    .catch((error) => log.warn('[posthog] could not write the spool', error))
}
