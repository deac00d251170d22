import { createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { z } from 'zod'
import { listOf, text } from '../../common/checks'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { createMemoCache } from './memoCache'
import { recall, remember } from './remember'

/**
 * Keeps lists for the next start: one for each id, such as that of a user. Whatever is stored beside such
 * entries is left out.
 */
export function storedList<Entry>(name: string, entry: z.ZodType<Entry>) {
  const prefix = `quorvane:${name}:`
  const entries = listOf(entry).catch([])
  /** A full storage didn't take these: they last until the application ends. */
  const unstored = new Set<string>()

  const lists = createMemoCache((id: string) => {
    const stored = parseJsonOrNull(recall(prefix + id, text.catch('')))
    return createAtom(entries.parse(stored))
  })

  function store(id: string, list: Entry[]) {
    if (remember(prefix + id, JSON.stringify(list))) {
      unstored.delete(id)
    } else if (!unstored.has(id)) {
      unstored.add(id)
      console.error(
        `[${name}] the storage is full; ${prefix + id} lasts until the application ends`,
      )
    }
  }

  return {
    /** Holds the same list until the next write. */
    of: (id: string): ReadonlyAtom<Entry[]> => lists.read(id),

    write(id: string, list: Entry[]): void {
      store(id, list)
      lists.read(id).set(list)
    },
  }
}
