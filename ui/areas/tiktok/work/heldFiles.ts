import { createAtom } from '@xstate/store-react'
import { isReplacedBy } from '../../../project/outputNames'

/** Files, or folders of them, in whose place new ones are just being made. What is there is not posted any more. */
export const heldFiles = createAtom<readonly string[]>([])

export const isHeldFile = (path: string): boolean =>
  heldFiles.get().some((held) => isReplacedBy(held, path))
