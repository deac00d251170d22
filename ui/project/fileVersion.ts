import { z } from 'zod'
import { number } from '../../common/checks'
import { invokeFsStat } from '../client/ipcClient'

export const fileVersion = z.object({ size: number, mtime: number })
export type FileVersion = z.infer<typeof fileVersion>

export async function versionOf(path: string): Promise<FileVersion> {
  const { size, mtime } = await invokeFsStat(path)
  return { size, mtime }
}

/** Some drives keep times this roughly, in milliseconds, so that a copied project has slightly others. */
const ROUNDED_MS = 2000

export const isSameVersion = (one: FileVersion, other: FileVersion) =>
  one.size === other.size && Math.abs(one.mtime - other.mtime) <= ROUNDED_MS
