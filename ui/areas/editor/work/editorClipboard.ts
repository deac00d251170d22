import { createAtom } from '@xstate/store-react'
import type { CopiedClip } from '../document/clipList'

/** What was copied last, also in another project. */
export const clipboard = createAtom<CopiedClip[]>([])
