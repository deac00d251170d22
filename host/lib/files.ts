import { access, mkdir, rm } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Effect } from 'effect'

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

/** Removes a file or a folder, if there is one and the system lets go of it. */
export const removeIfPossible = (path: string) =>
  rm(path, { recursive: true, force: true }).catch(() => {})

export const removeQuietly = (path: string) => Effect.promise(() => removeIfPossible(path))
