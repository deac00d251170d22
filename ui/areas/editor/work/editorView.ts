import { createAtom } from '@xstate/store-react'
import type { MediaKind } from '../../../../common/editor'

// What several parts of the editor show or change, as long as the application runs.

export type EditorPanel = 'media' | 'text' | 'graphics' | 'effects' | 'transitions'

export const activePanel = createAtom<EditorPanel>('media')

/** Whether what is dragged on the timeline stops at the edges of others. */
export const isSnapping = createAtom(true)

interface MediaView {
  layout: 'grid' | 'list'
  query: string
  /** Their groups are folded up. */
  closed: MediaKind[]
}

/** How the user looks at the library. */
export const mediaView = createAtom<MediaView>({ layout: 'grid', query: '', closed: [] })

export const changeMediaView = (change: Partial<MediaView>): void =>
  mediaView.set((all) => ({ ...all, ...change }))
