import { createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { z } from 'zod'
import { listOf, text } from '../../common/checks'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { createMemoCache } from './memoCache'
import { recall, remember } from './remember'

interface Options<Entry> {
  /** Whatever else is stored is left out. */
  entry: z.ZodType<Entry>
  /** A window event that follows each write, with the id as `projectId`. */
  changeEvent?: string
}

/**
 * Keeps lists for the next start: one for each id, such as that of a user. A list that there is only
 * once has an empty id.
 */
export function storedList<Entry>(name: string, { entry, changeEvent }: Options<Entry>) {
  const keyOf = (id: string) => `quorvane:${name}${id && `:${id}`}`
  const entries = listOf(entry).catch([])
  /** A full storage didn't take these: they last until the application ends. */
  const unstored = new Set<string>()

  const lists = createMemoCache((id: string) => {
    const stored = parseJsonOrNull(recall(keyOf(id), text.catch('')))
    return createAtom(entries.parse(stored))
  })

  function store(id: string, list: Entry[]) {
    if (remember(keyOf(id), JSON.stringify(list))) {
      unstored.delete(id)
    } else if (!unstored.has(id)) {
      unstored.add(id)
      console.error(`[${name}] the storage is full; ${keyOf(id)} lasts until the application ends`)
    }
  }

  return {
    /** Holds the same list until the next write. */
    of: (id: string): ReadonlyAtom<Entry[]> => lists.read(id),

    write(id: string, list: Entry[]): void {
      store(id, list)
      lists.read(id).set(list)
      if (changeEvent) dispatchEvent(new CustomEvent(changeEvent, { detail: { projectId: id } }))
    },
  }
}
