import { Effect } from 'effect'
import type { z } from 'zod'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { readFileGraceful } from './atomicFile'
import { atomicWriteJson } from './atomicWriteJson'
import { moveFile } from './files'
import { log } from './log'
import { tryIo, whileInUse } from './tryIo'

interface Options<Value> {
  /** These follow folders that move (`movedProjects.ts`), so the file is read each time. */
  hasPaths?: boolean
  /** When the file is damaged or gone, adds to the last good state what else is known. */
  complete?: (lastGood: Value) => Promise<Value>
}

/** Where the last good state of a record is, for when its file is damaged. */
export const copyOf = (file: string) => `${file}.copy`
/** Where a damaged one is put. */
export const asideOf = (file: string) => `${file}.damaged`

const isEmpty = (json: unknown) => Object.keys(json ?? {}).length === 0

/**
 * A record in a file, which is read once. All of this fails while the file can't be read, for an empty
 * record would say, for one, that nothing was ever posted.
 */
export function keptRecord<Value>(
  file: string,
  form: z.ZodType<Value>,
  empty: Value,
  { hasPaths = false, complete = async (lastGood) => lastGood }: Options<Value> = {},
) {
  let latest: Promise<Value> | undefined
  let isDamaged = false

  /** Undefined where there is nothing that can be understood. */
  async function readGood(path: string) {
    const text = await Effect.runPromise(whileInUse(tryIo(() => readFileGraceful(path))))
    if (text === null) return
    const json = parseJsonOrNull(text)
    const { success, data } = form.safeParse(json)
    // A form leaves out entries that it can't use. Where none is left, this was something else.
    if (success && (isEmpty(json) || !isEmpty(data))) return { value: data }
    log.error(`[stored] damaged, and set aside: ${path}`)
    isDamaged = true
    await moveFile(path, asideOf(path))
  }

  async function load() {
    const stored = await readGood(file)
    if (stored) return stored.value
    const lastGood = await readGood(copyOf(file))
    const value = await complete(lastGood ? lastGood.value : empty)
    if (value !== empty) await write(value).catch(logUnwritten)
    return value
  }

  /** Nobody waits for the copy, nor fails with it. */
  async function write(value: Value) {
    await Effect.runPromise(tryIo(() => atomicWriteJson(file, value)))
    atomicWriteJson(copyOf(file), value).catch(logUnwritten)
  }

  const logUnwritten = (error: unknown) => log.warn(`[stored] not written: ${file}`, error)

  function keep(next: Promise<Value>) {
    latest = next
    const forget = () => {
      if (latest === next) latest = undefined // it is read again for the next one who asks
    }
    next.then(hasPaths ? forget : undefined, forget)
    return next
  }

  const read = () => latest ?? keep(load())

  return {
    read,

    /** Resolves when the change is on the disk. One that can't be written is taken back. */
    async change(changed: (value: Value) => Value) {
      const before = read()
      const written = before.then(async (value) => {
        const next = changed(value)
        if (next !== value) await write(next)
        return next
      })
      keep(written.catch(() => before))
      await written
    },

    /** Takes in what has happened anyhow, and says nothing where the disk takes no more. */
    async note(changed: (value: Value) => Value) {
      const next = keep(read().then(changed))
      await next.then(write).catch(logUnwritten)
    },

    /** Whether some of it may be lost. That is told once. */
    async wasDamaged() {
      await read().catch(() => {})
      const isNews = isDamaged
      isDamaged = false
      return isNews
    },
  }
}
