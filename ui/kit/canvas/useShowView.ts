import { useReactFlow, useReactFlowStoreApi, type Viewport } from '@xyflow/react'
import { prefersLessMotion } from '../prefersLessMotion'
import { type CanvasView, viewportOf } from './canvasView'
import { zoomLock } from './zoomLock'

const MOVE_MS = 400

/** Tells where the canvas has to be to show a view; null while none of its steps is measured. */
export function useViewportFor() {
  const { getNodesBounds } = useReactFlow()
  const { nodesStore, viewportStore } = useReactFlowStoreApi()
  return (view: CanvasView): Viewport | null => {
    const { nodeLookup } = nodesStore.getState()
    const isMeasured = (id: string) => (nodeLookup.get(id)?.measured.width ?? 0) > 0
    const shown = view.map((ids) => ids.filter(isMeasured)).filter(({ length }) => length > 0)
    if (shown.length === 0) return null
    const bounds = shown.map((ids) => getNodesBounds(ids))
    return viewportOf(bounds, viewportStore.getState(), zoomLock.get())
  }
}

/** Moves the canvas until it shows a view. */
export function useShowView() {
  const { setViewport } = useReactFlow()
  const viewportFor = useViewportFor()
  return (view: CanvasView, duration = prefersLessMotion() ? 0 : MOVE_MS) => {
    const viewport = viewportFor(view)
    if (viewport) setViewport(viewport, { duration })
  }
}
