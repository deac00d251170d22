import { textOrNull } from '../../common/checks'
import type { TelemetryInfo } from '../../common/telemetry'
import { invokeAppGetTelemetryInfo } from '../client/ipcClient'
import { recall, remember } from '../kit/remember'

const DEVICE_ID_KEY = 'quorvane:device-id'

let info: TelemetryInfo | null = null

/** Null until the host has told it. */
export const getDeviceInfo = (): TelemetryInfo | null => info

export async function loadDeviceInfo(): Promise<void> {
  try {
    info = await invokeAppGetTelemetryInfo()
  } catch {
    // Then no ping is sent.
  }
}

/** Made up once for this computer, whoever signs in. */
export function getDeviceId(): string {
  const stored = recall(DEVICE_ID_KEY, textOrNull)
  if (stored) return stored
  const id = `${timeInBase36()}-${randomDigits()}-${randomDigits()}`
  remember(DEVICE_ID_KEY, id)
  return id
}

export const newSessionId = (): string => `${timeInBase36()}-${randomDigits()}`

const timeInBase36 = () => Date.now().toString(36)
const randomDigits = () => Math.random().toString(36).slice(2, 10)
