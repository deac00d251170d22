import { Effect } from 'effect'
import type { z } from 'zod'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { readFileGraceful } from './atomicFile'
import { atomicWriteJson } from './atomicWriteJson'
import { moveFile } from './files'
import { log } from './log'
import { tryIo, whileInUse } from './tryIo'

interface Options {
  /** These follow folders that move (`movedProjects.ts`), so the file is read each time. */
  hasPaths?: boolean
}

/**
 * A record in a file, which is read once. All of this fails while the file can't be read, for an empty
 * record would say, for one, that nothing was ever posted.
 */
export function keptRecord<Value>(
  file: string,
  form: z.ZodType<Value>,
  empty: Value,
  { hasPaths = false }: Options = {},
) {
  let latest: Promise<Value> | undefined

  async function load() {
    const text = await Effect.runPromise(whileInUse(tryIo(() => readFileGraceful(file))))
    if (text === null) return empty
    const stored = form.safeParse(parseJsonOrNull(text))
    if (stored.success) return stored.data
    log.error(`[stored] damaged, and set aside: ${file}`)
    await moveFile(file, `${file}.damaged`)
    return empty
  }

  const write = (value: Value) => Effect.runPromise(tryIo(() => atomicWriteJson(file, value)))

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
      await next.then(write).catch((error) => log.warn(`[stored] not written: ${file}`, error))
    },
  }
}
