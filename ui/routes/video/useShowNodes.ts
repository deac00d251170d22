import { useReactFlow, useReactFlowStoreApi } from '@xyflow/react'
import { prefersLessMotion } from '../../kit/prefersLessMotion'

/** Brings steps of the workflow into view, unless all of them are there already. */
export function useShowNodes() {
  const { fitBounds, getNodesBounds, getViewport } = useReactFlow()
  const { viewportStore } = useReactFlowStoreApi()
  return (...ids: string[]) => {
    const bounds = getNodesBounds(ids)
    const { x, y, zoom } = getViewport()
    const pane = viewportStore.getState()
    const isInView =
      bounds.x * zoom + x >= 0 &&
      bounds.y * zoom + y >= 0 &&
      (bounds.x + bounds.width) * zoom + x <= pane.width &&
      (bounds.y + bounds.height) * zoom + y <= pane.height
    if (!isInView) fitBounds(bounds, { padding: 0.1, duration: prefersLessMotion() ? 0 : 400 })
  }
}
