/** What only Node.js can do for the service to stand in for Google Drive. */
export interface Google {
  /** Of the server that answers in Google's place, which starts when it is first asked for. */
  address(): Promise<string>
  files: DriveFiles
  readForm: ReadForm
}

type Bytes = AsyncIterable<Uint8Array>

/** The bytes of the files, which may be as large as the disk. */
export interface DriveFiles {
  /** How many are there; 0 when there is no such file. */
  size(id: string): Promise<number>
  /** Adds the bytes as they come, but only if the file ends at `from`. */
  append(id: string, from: number, bytes: Bytes): Promise<void>
  read(id: string): ReadableStream
  remove(id: string): Promise<void>
  /** Whether what is still to come of a file can be kept. */
  hasRoomFor(file: { id: string; size: number }): Promise<boolean>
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
