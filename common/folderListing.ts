/** What the drawn file dialog shows of one folder. */
export interface FolderListing {
  folder: string
  /** Null at the top. */
  parent: string | null
  folders: string[]
  files: string[]
}
