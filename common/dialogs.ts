export interface FileFilter {
  name: string
  /** Without the dot; "*" stands for every file. */
  extensions: string[]
}

/** The argument of `dialog:open`. */
export interface OpenDialogOptions {
  title: string
  /** Choose folders instead of files. */
  directory?: boolean
  multiple?: boolean
  filters?: FileFilter[]
  defaultPath?: string
}

/** The argument of `dialog:save`. */
export interface SaveDialogOptions {
  title: string
  defaultPath?: string
  filters?: FileFilter[]
}
