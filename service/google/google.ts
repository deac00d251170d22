import type { Bytes, StoredFiles } from '../storedFiles'

/** What only Node.js can do for the service to stand in for Google Drive. */
export interface Google {
  /** Of the server that answers in Google's place, which starts when it is first asked for. */
  address(): Promise<string>
  files: StoredFiles
  readForm: ReadForm
}

export interface SentFile {
  name: string
  mimeType: string
  bytes: Bytes
}

/** Answers the fields of a form. Each file in it is given to `keep`, with the fields before it. */
export type ReadForm = (
  request: Request,
  keep: (file: SentFile, fields: URLSearchParams) => Promise<void>,
) => Promise<URLSearchParams>
