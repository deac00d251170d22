import { createAtom, type ReadonlyAtom, useAtom } from '@xstate/store-react'
import { fileProblemIn } from '../../common/errors'
import type { FileProblem, ViewingCopy } from '../../common/media'
import { invokeMediaLendCopy, invokeMediaReturnCopy, onHostEvent } from '../client/ipcClient'
import { inBackground } from '../client/logging'

interface LentCopy extends Omit<ViewingCopy, 'id'> {
  /** Why there will be none. */
  failure?: FileProblem | 'UNKNOWN'
}

/** By the paths of their originals. */
const copies = createAtom<ReadonlyMap<string, LentCopy>>(new Map())
export const viewingCopies: ReadonlyAtom<ReadonlyMap<string, LentCopy>> = copies
const askers = new Map<string, { count: number; giveBack(): void }>()

/**
 * Has the host make a copy of a film, sound or photo that the browser can't show, and keep it until the returned
 * function is called. All who need the same one share its copy; those of films are made one after the other.
 */
export function needViewingCopy(path: string): () => void {
  const film = askers.get(path) ?? { count: 0, giveBack: borrow(path) }
  askers.set(path, film)
  film.count++
  return () => {
    if (--film.count > 0) return
    askers.delete(path)
    film.giveBack()
  }
}

function borrow(path: string) {
  const id = crypto.randomUUID()
  const show = (copy: LentCopy) => copies.set((all) => new Map(all).set(path, copy))
  const stopListening = onHostEvent('media:copy', (copy) => {
    if (copy.id === id) show(copy)
  })
  let isReturned = false
  show({ percent: 0 })
  invokeMediaLendCopy(id, path).catch((error) => {
    if (!isReturned) show({ percent: 0, failure: fileProblemIn(error) ?? 'UNKNOWN' })
  })
  return () => {
    isReturned = true
    stopListening()
    copies.set((all) => new Map([...all].filter(([film]) => film !== path)))
    inBackground(invokeMediaReturnCopy(id))
  }
}

/** That of a file which somebody needs one of. */
export const useViewingCopy = (path: string): LentCopy | undefined =>
  useAtom(copies, (all) => all.get(path))
