import { z } from 'zod'
import { number } from './checks'

export interface FileStat {
  /** In bytes. */
  size: number
  /** Milliseconds since the epoch; may carry a fraction. */
  mtime: number
  isDirectory: boolean
}

/** Tells the states of a file apart. */
export const fileVersion = z.object({ size: number, mtime: number })
export type FileVersion = z.infer<typeof fileVersion>

/** Memory cards and USB sticks keep times this roughly, in milliseconds. */
const ROUNDED_MS = 2000

/**
 * Also of a copy that went over such a drive. Whether a file is still being written is another question: there,
 * each millisecond counts.
 */
export const isSameVersion = (one: FileVersion, other: FileVersion) =>
  one.size === other.size && Math.abs(one.mtime - other.mtime) <= ROUNDED_MS
