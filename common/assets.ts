export interface AssetCheck {
  ready: boolean
  /** Paths inside the asset folder. */
  missing: string[]
}

export interface AssetProgress {
  phase: 'download' | 'verify'
  /** The file's path inside the asset folder. */
  file: string
  /** The file's place in this download, from 1. */
  index: number
  /** How many files this download fetches. */
  count: number
  /** In bytes, as is `total`. */
  received: number
  /** 0 while unknown. */
  total: number
}
