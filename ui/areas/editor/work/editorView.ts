import { createAtom } from '@xstate/store-react'
import type { EditorClip, MediaKind } from '../../../../common/editor'
import type { InspectorTool } from '../inspector/inspectorTools'

// What several parts of the editor show or change, as long as the application runs.

export type EditorPanel =
  'media' | 'text' | 'graphics' | 'effects' | 'transitions' | 'ai' | 'recipes'

export const activePanel = createAtom<EditorPanel>('media')

/** The user has asked for a panel by its name, until the keyboard is there. */
export const isPanelAwaited = createAtom(false)

export function openPanel(panel: EditorPanel): void {
  activePanel.set(panel)
  isPanelAwaited.set(true)
}

/** The user looks for a tool by its name. */
export const isSearchingTools = createAtom(false)

/** The section of the inspector that the user has asked for, until it is there and has shown itself. */
export const toolFocus = createAtom<InspectorTool | null>(null)

/** What the user types next is what the clip says, if it is a text. */
export function writeText(clip: EditorClip | undefined): void {
  if (clip?.text) toolFocus.set('text')
}

/** The user chooses one of the templates. */
export const isChoosingTemplate = createAtom(false)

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
