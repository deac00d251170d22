import { readFile, rm, writeFile } from 'node:fs/promises'
import { Effect } from 'effect'
import { moveFile } from './files'
import { atFile } from './whileAnswering'

/**
 * Replaces a file whole: after a crash, of the computer too, it holds the old text or the new one.
 *
 * The temporary file has a fixed name, so that the next write removes what a killed one left. Only
 * one write of a file may therefore run at a time; `enqueueWrite` sees to that.
 */
export async function writeFileAtomic(file: string, text: string) {
  const temporary = `${file}.tmp`
  try {
    await rm(temporary, { force: true }) // in a project from somebody else, it could be a link to any file
    await writeFile(temporary, text, { flush: true, flag: 'wx' })
    await moveFile(temporary, file)
  } catch (error) {
    await rm(temporary, { force: true }).catch(() => {})
    throw error
  }
}

const lastWrites = new Map<string, Promise<unknown>>()

/** The writes that have not begun, by file, as long as no other work waits behind them. */
const nextWrites = new Map<string, { text: string; done: Promise<void> }>()

/**
 * Has a text written when all work on the file before it is done. Where several texts wait, as on a
 * slow disk, only the latest is.
 */
export function enqueueWrite(
  file: string,
  text: string,
  write: (latest: string) => Promise<void> = (latest) => writeFileAtomic(file, latest),
): Promise<void> {
  const next = nextWrites.get(file)
  if (next) {
    next.text = text
    return next.done
  }
  const waiting = { text, done: Promise.resolve() }
  waiting.done = enqueue(file, () => {
    if (nextWrites.get(file) === waiting) nextWrites.delete(file)
    return write(waiting.text)
  })
  nextWrites.set(file, waiting)
  return waiting.done
}

/** Any other work on a file, when its turn has come. */
export function enqueue<Result>(file: string, work: () => Promise<Result>): Promise<Result> {
  nextWrites.delete(file)
  const previous = lastWrites.get(file) ?? Promise.resolve()
  const write = previous.catch(() => {}).then(work)
  lastWrites.set(file, write)
  const forget = () => {
    if (lastWrites.get(file) === write) lastWrites.delete(file)
  }
  write.then(forget, forget)
  return write
}

/** A flushed file waits for all that the disk has yet to store: on a memory stick, a long video. */
const LONGEST_WRITE = '10 minutes'

/**
 * Resolves when every write of this moment is done, whatever has come of it. A slow disk has its
 * time; only a drive that doesn't answer is given up.
 */
export const lastWritesDone = () =>
  Promise.all(
    [...lastWrites].map(([file, write]) =>
      Effect.runPromiseExit(atFile(file, () => write).pipe(Effect.timeout(LONGEST_WRITE))),
    ),
  )

/** The text of a file after all writes asked for before, or null when there is no such file. */
export async function readFileGraceful(file: string): Promise<string | null> {
  await lastWrites.get(file)?.catch(() => {})
  return readIfThere(file)
}

/** For work on the file that has its turn. */
export const readIfThere = (file: string): Promise<string | null> =>
  readFile(file, 'utf8').catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'ENOENT') return null
    throw error
  })
