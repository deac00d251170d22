/*
 * Waits until the stores report measured, placed steps and a pane with a width, then shows the
 * given view without a transition time.
 */
import { type InternalNode, useNodesStore, useViewportStore } from '@xyflow/react'
import { useLayoutEffect, useRef } from 'react'
import type { CanvasView } from './canvasView'
import { isInPlace } from './placeSteps'
import { useShowView } from './useShowView'

const isMeasured = (node?: InternalNode) => (node?.measured.width ?? 0) > 0

/** Shows a view once, as soon as its steps are measured. */
export function InitialViewport({ view }: { view: CanvasView }) {
  const showView = useShowView()
  // Ids that have no node count as unmeasured, and one measured step of the view is enough.
  const ready = useNodesStore(
    ({ nodesInitialized, nodeLookup }) =>
      nodesInitialized &&
      view.flat().some((id) => isMeasured(nodeLookup.get(id))) &&
      [...nodeLookup.values()].every((node) => isInPlace(node, nodeLookup)),
  )
  const paneHasSize = useViewportStore(({ width }) => width > 0)
  // Once set, later changes of the view or the sizes no longer move the canvas.
  const placed = useRef(false)

  useLayoutEffect(() => {
    if (placed.current || !ready || !paneHasSize) return
    placed.current = true
    showView(view, 0)
  })
  return null
}
