/*
 * Reads a file's size and mtime through the host; rejects if that fails.
 */
import type { FileVersion } from '../../common/files'
import { invokeFsStat } from '../client/ipcClient'

export async function versionOf(path: string): Promise<FileVersion> {
  const { size, mtime } = await invokeFsStat(path)
  return { size, mtime }
}
