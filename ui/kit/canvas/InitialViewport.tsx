import {
  type InternalNode,
  type Rect,
  useNodesStore,
  useReactFlow,
  useReactFlowStoreApi,
  useViewportStore,
  type Viewport,
} from '@xyflow/react'
import { useLayoutEffect, useRef } from 'react'
import { zoomLock } from './zoomLock'

const VIEWPORT_LEFT = 48
const VIEWPORT_TOP = 16
/** Texts can't be read when they are any smaller; the user rather moves the view. */
const LEAST_ZOOM = 1

/** Shows the bounds from their top left corner on, and all of them where they can still be read. */
export function firstView(
  bounds: Rect,
  pane: { width: number; height: number },
  lockedZoom: number | null,
): Viewport {
  const zoom =
    lockedZoom ??
    Math.max(
      LEAST_ZOOM,
      Math.min(
        1,
        (pane.height - 4 * VIEWPORT_TOP) / bounds.height,
        (pane.width - 2 * VIEWPORT_LEFT) / bounds.width,
      ),
    )
  return { x: VIEWPORT_LEFT - bounds.x * zoom, y: VIEWPORT_TOP - bounds.y * zoom, zoom }
}

const isMeasured = (node?: InternalNode) => (node?.measured.width ?? 0) > 0

/** Brings these nodes into view once, as soon as they are measured; then the user moves the view. */
export function InitialViewport({ ids }: { ids: readonly string[] }) {
  const { getNodesBounds, setViewport } = useReactFlow()
  const { nodesStore, viewportStore } = useReactFlowStoreApi()
  const ready = useNodesStore(
    ({ nodesInitialized, nodeLookup }) =>
      nodesInitialized && ids.some((id) => isMeasured(nodeLookup.get(id))),
  )
  const paneHasSize = useViewportStore(({ width }) => width > 0)
  const placed = useRef(false)

  useLayoutEffect(() => {
    if (placed.current || !ready || !paneHasSize) return
    placed.current = true
    const { nodeLookup } = nodesStore.getState()
    const bounds = getNodesBounds(ids.filter((id) => isMeasured(nodeLookup.get(id))))
    setViewport(firstView(bounds, viewportStore.getState(), zoomLock.get()))
  })
  return null
}
