export interface FileStat {
  /** In bytes. */
  size: number
  /** Milliseconds since the epoch; may carry a fraction. */
  mtime: number
  isDirectory: boolean
}
