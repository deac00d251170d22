import { useReactFlow, useReactFlowStoreApi } from '@xyflow/react'
import { prefersLessMotion } from '../prefersLessMotion'
import { type CanvasView, viewportOf } from './canvasView'
import { zoomLock } from './zoomLock'

const MOVE_MS = 400

/** Moves the canvas until it shows a view. */
export function useShowView() {
  const { getNodesBounds, setViewport } = useReactFlow()
  const { nodesStore, viewportStore } = useReactFlowStoreApi()
  return (view: CanvasView, duration = prefersLessMotion() ? 0 : MOVE_MS) => {
    const { nodeLookup } = nodesStore.getState()
    const isMeasured = (id: string) => (nodeLookup.get(id)?.measured.width ?? 0) > 0
    const shown = view.map((ids) => ids.filter(isMeasured)).filter(({ length }) => length > 0)
    if (shown.length === 0) return
    const bounds = shown.map((ids) => getNodesBounds(ids))
    setViewport(viewportOf(bounds, viewportStore.getState(), zoomLock.get()), { duration })
  }
}
