import { mkdtemp, readdir } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect } from 'effect'
import { removeIfPossible, removeQuietly } from './files'
import { tryIo } from './tryIo'

/** Lends a folder, somewhere in `parent`, for what is only needed meanwhile. */
export const inScratchFolder = <A, E, R>(
  name: string,
  use: (folder: string) => Effect.Effect<A, E, R>,
  parent = tmpdir(),
) =>
  Effect.acquireUseRelease(
    tryIo(() => mkdtemp(join(parent, `quorvane-${process.pid}-${name}-`))),
    use,
    removeQuietly,
  )

/** Removes the folders of hosts that were killed; some hold gigabytes. */
export async function clearLeftScratch(parent = tmpdir()) {
  for (const name of await readdir(parent).catch(() => [])) {
    const [, host] = /^quorvane-(\d+)-/.exec(name) ?? []
    if (host && !isRunning(Number(host))) {
      await removeIfPossible(join(parent, name))
    }
  }
}

export function isRunning(processId: number) {
  try {
    return process.kill(processId, 0) // only asks
  } catch (error) {
    return (error as NodeJS.ErrnoException).code !== 'ESRCH'
  }
}
