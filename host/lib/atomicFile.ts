import { readFile, rename, rm, writeFile } from 'node:fs/promises'

/**
 * Replaces a file whole: after a crash, of the computer too, it holds the old text or the new one.
 *
 * The temporary file has a fixed name, so that the next write uses up what a killed one left. Only
 * one write of a file may therefore run at a time; `enqueueWrite` sees to that.
 */
export async function writeFileAtomic(file: string, text: string) {
  const temporary = `${file}.tmp`
  try {
    await writeFile(temporary, text, { flush: true })
    await rename(temporary, file)
  } catch (error) {
    await rm(temporary, { force: true }).catch(() => {})
    throw error
  }
}

const lastWrites = new Map<string, Promise<void>>()

/** Writes every text given for a file, in the order of the calls; each call learns its own outcome. */
export const enqueueWrite = (file: string, text: string) =>
  enqueue(file, () => writeFileAtomic(file, text))

/** The same for a write that does more, or that chooses its text when its turn has come. */
export function enqueue(file: string, work: () => Promise<void>): Promise<void> {
  const previous = lastWrites.get(file) ?? Promise.resolve()
  const write = previous.catch(() => {}).then(work)
  lastWrites.set(file, write)
  const forget = () => {
    if (lastWrites.get(file) === write) lastWrites.delete(file)
  }
  write.then(forget, forget)
  return write
}

/** The text of a file after all writes asked for before, or null when there is no such file. */
export async function readFileGraceful(file: string): Promise<string | null> {
  await lastWrites.get(file)?.catch(() => {})
  return readFile(file, 'utf8').catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'ENOENT') return null
    throw error
  })
}
