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

/** What a `quorvane-tools://drive` link brought back from the browser. */
export interface DriveCallback {
  /** "connected", "cancelled" or "denied"; anything else counts as failed. */
  status: string
  pickedFileIds: string[]
}
