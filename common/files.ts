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

interface NamedVersion extends FileVersion {
  name: string
}

/**
 * What tells whether a file was posted or backed up before, wherever it lies now. These keys are stored, so a change
 * of their form would make all files new ones.
 */
export const makeSourceKey = ({ name, size, mtime }: NamedVersion): string =>
  `${name}:${size}:${Math.floor(mtime)}`

/** What such a key was made of. */
export function readSourceKey(sourceKey: string): NamedVersion {
  const timeAt = sourceKey.lastIndexOf(':')
  const sizeAt = sourceKey.lastIndexOf(':', timeAt - 1)
  return {
    name: sourceKey.slice(0, sizeAt),
    size: Number(sourceKey.slice(sizeAt + 1, timeAt)),
    mtime: Number(sourceKey.slice(timeAt + 1)),
  }
}
