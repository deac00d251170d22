import { createAtom } from '@xstate/store-react'
import type { MediaKind } from '../../../../common/editor'

// What several parts of the editor show or change, as long as the application runs.

export type EditorPanel = 'media' | 'text' | 'graphics' | 'effects' | 'transitions'

export const activePanel = createAtom<EditorPanel>('media')

/** Whether what is dragged on the timeline stops at the edges of others. */
export const isSnapping = createAtom(true)

/** The lanes of the timeline are low at first, so that more of them are seen. */
export const hasLargeLanes = createAtom(false)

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

export const PLAYER_ZOOM_STEPS = [0.5, 0.75, 1, 1.5, 2]

interface PlayerLook {
  /** 1 fills the height that there is. */
  zoom: number
  /** Lines over the picture, which are no part of it. */
  hasGrid: boolean
  hasMargins: boolean
}

/** How the user looks at the preview. */
export const playerLook = createAtom<PlayerLook>({ zoom: 1, hasGrid: false, hasMargins: false })

export const changePlayerLook = (change: Partial<PlayerLook>): void =>
  playerLook.set((all) => ({ ...all, ...change }))
