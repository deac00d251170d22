import { useState } from 'react'
import { clamp } from '../../../../common/arithmetic'

/** In pixels. */
interface PaneLimits {
  min: number
  max: number
  /** How large it is when the editor opens. */
  usual: number
}

export const EDITOR_PANE_LIMITS = {
  inspector: { min: 260, max: 520, usual: 336 },
  timeline: { min: 180, max: 560, usual: 288 },
} satisfies Record<string, PaneLimits>

/** The part of a low window that the timeline takes at first, so that the panels above can be used. */
const TIMELINE_SHARE = 0.42

export type EditorPane = keyof typeof EDITOR_PANE_LIMITS

/** The sizes of the panes that the user can make larger or smaller. */
export function useEditorLayout() {
  const [sizes, setSizes] = useState(() => {
    const { inspector, timeline } = EDITOR_PANE_LIMITS
    const share = Math.round(innerHeight * TIMELINE_SHARE)
    return { inspector: inspector.usual, timeline: clamp(share, timeline.min, timeline.usual) }
  })
  return {
    sizes,
    resize(pane: EditorPane, size: number) {
      const { min, max } = EDITOR_PANE_LIMITS[pane]
      setSizes((others) => ({ ...others, [pane]: clamp(size, min, max) }))
    },
  }
}
