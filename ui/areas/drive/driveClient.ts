import type { DriveItem, DriveStatus, PickedDriveFile } from '../../../common/drive'
import { invokeShellOpenUrl, invokeShellOpenUrlInChrome } from '../../client/ipcClient'
import { describeError, logError, logInfo } from '../../client/logging'
import { fetchService, type ServiceRequest } from '../../online/serviceRequest'

export class DriveApiError extends Error {
  override readonly name = 'DriveApiError'
  /** 0 when no answer came. */
  readonly status: number
  /** The service's own, or "NETWORK", "UNKNOWN" or "NO_SESSION". */
  readonly code: string

  constructor(status: number, code: string, message: string) {
    super(message)
    this.status = status
    this.code = code
  }
}

/** Every failed request rejects with a `DriveApiError`, whose message is for the user. */
export async function driveRequest<Answer>(
  path: string,
  request: ServiceRequest = {},
): Promise<Answer> {
  const { method = 'GET' } = request
  const response = await fetchService(path, request).catch((error) => {
    logError(`[drive] ${method} ${path} fetch failed: ${describeError(error)}`)
    throw new DriveApiError(0, 'NETWORK', 'Không kết nối được máy chủ')
  })
  if (response.ok) return response.json()

  const { status } = response
  const failure = await response.json().catch(() => null)
  const code = typeof failure?.code === 'string' ? failure.code : 'UNKNOWN'
  const message = typeof failure?.message === 'string' ? failure.message : `Lỗi ${status}`
  logError(`[drive] ${method} ${path} status=${status} code=${code}`)
  throw new DriveApiError(status, code, message)
}

export const getDriveStatus = () => driveRequest<DriveStatus>('/server/drive/status')

/**
 * Opens the page where the user lets us into their Drive; with `pick` it leads on to the picker.
 * What they do there comes back as the event `drive:callback`.
 */
export async function connectDrive(pick = false): Promise<void> {
  const path = `/server/drive/connect?origin=desktop${pick ? '&pick=1' : ''}`
  const { url } = await driveRequest<{ url: string }>(path)
  if (pick) return openInChrome('consent', url)
  logInfo('[drive] opening consent in system browser')
  await invokeShellOpenUrl(url)
}

/** Opens the page where the user picks files; these too come back as `drive:callback`. */
export async function openDrivePicker(mimeTypes: string[] = []): Promise<void> {
  const { url } = await driveRequest<{ url: string }>('/server/drive/picker-ticket', {
    method: 'POST',
    body: mimeTypes.length > 0 ? { mimeTypes } : {},
  })
  await openInChrome('Picker', url)
}

async function openInChrome(page: string, url: string) {
  logInfo(`[drive] opening ${page} in Chrome (or the default browser)`)
  await invokeShellOpenUrlInChrome(url)
}

export async function disconnectDrive(): Promise<void> {
  await driveRequest('/server/drive/disconnect', { method: 'POST' })
}

export async function listDriveItems(): Promise<DriveItem[]> {
  return (await driveRequest<{ items: DriveItem[] }>('/server/drive/items')).items
}

/** For the host's downloads from Drive. It expires soon. */
export async function getDriveAccessToken(): Promise<string> {
  const request = { method: 'POST' } as const
  return (await driveRequest<{ accessToken: string }>('/server/drive/token', request)).accessToken
}

export async function resolvePickedDriveFiles(fileIds: string[]): Promise<PickedDriveFile[]> {
  const request = { method: 'POST', body: { fileIds } } as const
  return (await driveRequest<{ files: PickedDriveFile[] }>('/server/drive/picked', request)).files
}
