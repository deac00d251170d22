import { createAtom } from '@xstate/store-react'

// What several parts of the editor show or change, as long as the application runs.

export type EditorPanel = 'media' | 'text' | 'graphics' | 'effects' | 'transitions'

export const activePanel = createAtom<EditorPanel>('media')

/** Whether what is dragged on the timeline stops at the edges of others. */
export const isSnapping = createAtom(true)
