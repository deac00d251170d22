import { z } from 'zod'
import { listOf, text } from '../../../../common/checks'
import {
  type DriveItem,
  driveItem,
  driveStatus,
  type PickedDriveFile,
  pickedDriveFile,
} from '../../../../common/drive'
import { invokeShellOpenUrl, invokeShellOpenUrlInChrome } from '../../../client/ipcClient'
import { logInfo } from '../../../client/logging'
import { fetchServiceJson, RefusedError, type ServiceRequest } from '../../../online/serviceRequest'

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
  form: z.ZodType<Answer>,
  request: ServiceRequest = {},
): Promise<Answer> {
  const logLabel = `[drive] ${request.method ?? 'GET'} ${path}`
  const failureText = 'Không kết nối được máy chủ'
  try {
    return await fetchServiceJson(path, form, { ...request, logLabel, failureText })
  } catch (failure) {
    if (!(failure instanceof RefusedError)) throw new DriveApiError(0, 'NETWORK', failureText)
    const { status, code = 'UNKNOWN', told = `Lỗi ${status}` } = failure
    throw new DriveApiError(status, code, told)
  }
}

/** Where the user goes on in the browser. */
const page = z.object({ url: text })

export const getDriveStatus = () => driveRequest('/server/drive/status', driveStatus)

/**
 * Opens the page where the user lets us into their Drive; with `pick` it leads on to the picker.
 * What they do there comes back as the event `drive:callback`.
 */
export async function connectDrive(pick = false): Promise<void> {
  const path = `/server/drive/connect?origin=desktop${pick ? '&pick=1' : ''}`
  const { url } = await driveRequest(path, page)
  if (pick) return openInChrome('consent', url)
  logInfo('[drive] opening consent in system browser')
  await invokeShellOpenUrl(url)
}

/** Opens the page where the user picks files; these too come back as `drive:callback`. */
export async function openDrivePicker(mimeTypes: string[] = []): Promise<void> {
  const { url } = await driveRequest('/server/drive/picker-ticket', page, {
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
  await driveRequest('/server/drive/disconnect', z.unknown(), { method: 'POST' })
}

export async function listDriveItems(): Promise<DriveItem[]> {
  return (await driveRequest('/server/drive/items', z.object({ items: listOf(driveItem) }))).items
}

/** For the host's downloads from Drive. It expires soon. */
export async function getDriveAccessToken(): Promise<string> {
  const request = { method: 'POST' } as const
  return (await driveRequest('/server/drive/token', z.object({ accessToken: text }), request))
    .accessToken
}

export async function resolvePickedDriveFiles(fileIds: string[]): Promise<PickedDriveFile[]> {
  const request = { method: 'POST', body: { fileIds } } as const
  return (
    await driveRequest(
      '/server/drive/picked',
      z.object({ files: listOf(pickedDriveFile) }),
      request,
    )
  ).files
}
