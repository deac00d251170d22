import { access, mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'

export const succeeds = (work: Promise<unknown>) =>
  work.then(
    () => true,
    () => false,
  )

export const exists = (path: string) => succeeds(access(path))

/**
 * Makes a folder with its parents. The `recursive` of Node.js tries for ever where the system lets
 * nobody make a folder, as below /proc.
 */
export async function makeFolder(path: string): Promise<void> {
  if (await exists(path)) return
  const parent = dirname(path)
  if (parent !== path) await makeFolder(parent)
  await mkdir(path).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'EEXIST') throw error // made meanwhile
  })
}
