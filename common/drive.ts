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

export interface DriveStatus {
  connected: boolean
  needsReconnect: boolean
  email?: string
}

/** A file that the service has recorded for this account's backups. */
export interface DriveItem {
  id: string
  file_name: string
  size_bytes: number | null
  /** "uploaded", "pending" or "failed"; others are shown as they are. */
  status: string
  error: string | null
  /** Milliseconds since the epoch. */
  created_at: number
}

export interface PickedDriveFile {
  id: string
  name: string
  size?: string | number
}
