import { randomUUID } from 'node:crypto'
import { access, mkdir, realpath, rename, rm } from 'node:fs/promises'
import { dirname, isAbsolute, join, relative, sep } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { Effect } from 'effect'

export const succeeds = (work: Promise<unknown>) =>
  work.then(
    () => true,
    () => false,
  )

export const exists = (path: string) => succeeds(access(path))

/** Whether a path is that of a folder, or leads into it. On Windows, the page writes some with slashes. */
export function isInside(folder: string, path: string) {
  const way = relative(folder, path)
  return !isAbsolute(way) && way.split(sep)[0] !== '..'
}

/**
 * Whether a folder of a project really lies in it. In one from somebody else, a link in its place could lead to any
 * folder of the user.
 */
export const isOwnFolder = (projectDir: string, folder: string) =>
  Promise.all([realpath(projectDir), realpath(join(projectDir, folder))]).then(
    ([project, place]) => relative(join(project, folder), place) === '',
    () => false,
  )

/**
 * The folders of projects, by the data folder that lists them. The user may rename or move them, or
 * unplug their drive: a new one in their place would take what belongs to the project.
 */
export const projectFolders = new Map<string, ReadonlySet<string | null>>()

const isProject = (path: string) => [...projectFolders.values()].some((dirs) => dirs.has(path))

/**
 * Makes a folder with its parents; fails where that of a project is gone. The `recursive` of Node.js
 * tries for ever where the system lets nobody make a folder, as below /proc.
 */
export async function makeFolder(path: string): Promise<void> {
  if (isProject(path)) return access(path)
  if (await exists(path)) return
  const parent = dirname(path)
  if (parent !== path) await makeFolder(parent)
  await mkdir(path).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'EEXIST') throw error // made meanwhile
  })
}

/** Windows lets nobody rename or remove what another program has open. */
export const isInUse = ({ code = '', syscall = '' }: NodeJS.ErrnoException) =>
  process.platform === 'win32' &&
  /^(EPERM|EBUSY|EACCES|ENOTEMPTY)$/.test(code) &&
  /^(rename|unlink|rmdir)$/.test(syscall)

/** Virus scanners look at each new file, and soon let go of it. */
const LONGEST_PAUSE_MS = 3000

/**
 * Gives a file its final name, and replaces the one that has it. While that is open elsewhere, this
 * waits; then it fails.
 */
export async function moveFile(
  from: string,
  to: string,
  replace: (from: string, to: string) => Promise<void> = rename,
) {
  for (let pauseMs = 10; ; pauseMs *= 2) {
    try {
      return await replace(from, to)
    } catch (error) {
      if (!isInUse(error as Error) || pauseMs > LONGEST_PAUSE_MS) throw error
    }
    await setTimeout(pauseMs)
  }
}

/**
 * Lets a file take the place of one that is open, such as a video that the page shows: on Windows most
 * of these may be renamed, though not replaced. Not for what must survive a crash in between.
 */
export const replaceOpen = (from: string, to: string) =>
  rename(from, to).catch(async (error) => {
    if (!isInUse(error)) throw error
    const old = join(dirname(to), `.${randomUUID()}`)
    await rename(to, old)
    await rename(from, to).catch(async (failure) => {
      await rename(old, to)
      throw failure
    })
    await removeIfPossible(old)
  })

/** Removes a file or a folder, if there is one. While something in it is open elsewhere, this waits. */
export const remove = (path: string) => rm(path, { recursive: true, force: true, maxRetries: 8 })

/** The same where it doesn't matter if it stays. */
export const removeIfPossible = (path: string) =>
  rm(path, { recursive: true, force: true, maxRetries: 4 }).catch(() => {})

export const removeQuietly = (path: string) => Effect.promise(() => removeIfPossible(path))
