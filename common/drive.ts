import { z } from 'zod'
import { flag, maybe, number, text, textOrNull } from './checks'

export interface DriveUploadProgress {
  filePath: string
  /** In bytes, as is `total`. */
  uploaded: number
  total: number
}

export interface DriveDownloadProgress {
  fileId: string
  /** In bytes, as is `total`. */
  received: number
  /** Null when the answer names no length. */
  total: number | null
}

/** Why a file didn't get into the Drive or out of it, where the user can do something about it. */
export type TransferProblem =
  | 'offline'
  /** Of a file in the Drive. */
  | 'accessExpired'
  | 'noAccess'
  | 'notInDrive'
  | 'incomplete'
  /** Of the computer and its files. */
  | 'diskFull'
  | 'fileGone'
  | 'notReadable'
  | 'changed'

/** What a `quorvane-tools://drive` link brought back from the browser. */
export interface DriveCallback {
  /** "connected", "cancelled" or "denied"; anything else counts as failed. */
  status: string
  pickedFileIds: string[]
}

export const driveStatus = z.object({
  connected: flag,
  needsReconnect: flag.catch(false),
  email: maybe(text),
  /** Backups reach no Google Drive: something else stands in for it. */
  standIn: maybe(flag),
})
export type DriveStatus = z.infer<typeof driveStatus>

/** A file that the service has recorded for this account's backups. */
export const driveItem = z.object({
  id: text,
  file_name: text,
  size_bytes: number.nullable().catch(null),
  /** "uploaded", "pending" or "failed"; others are shown as they are. */
  status: text,
  error: textOrNull,
  /** Milliseconds since the epoch. */
  created_at: number,
})
export type DriveItem = z.infer<typeof driveItem>

export const pickedDriveFile = z.object({
  id: text,
  name: text,
  size: maybe(z.union([text, number])),
})
export type PickedDriveFile = z.infer<typeof pickedDriveFile>
