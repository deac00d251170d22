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

/** What each canvas was last led to, and where it was then. */
const lastShown = new WeakMap<object, { view: CanvasView; viewport: Viewport }>()

/** Moves the canvas until it shows a view. */
export function useShowView() {
  const { setViewport } = useReactFlow()
  const { viewportStore } = useReactFlowStoreApi()
  const viewportFor = useViewportFor()
  return (view: CanvasView, duration = prefersLessMotion() ? 0 : MOVE_MS) => {
    const viewport = viewportFor(view)
    if (!viewport) return
    lastShown.set(viewportStore, { view, viewport })
    setViewport(viewport, { duration })
  }
}

/** For a view that is there already: another size of the window leads to it. */
export function useKeepView() {
  const { getViewport } = useReactFlow()
  const { viewportStore } = useReactFlowStoreApi()
  return (view: CanvasView) => lastShown.set(viewportStore, { view, viewport: getViewport() })
}

/** Shows what was shown last, unless the user has moved the canvas since. */
export function useShowAgain() {
  const { getViewport } = useReactFlow()
  const { viewportStore } = useReactFlowStoreApi()
  const showView = useShowView()
  return () => {
    const last = lastShown.get(viewportStore)
    if (last && isSamePlace(last.viewport, getViewport())) showView(last.view, 0)
  }
}

/** Moves the canvas a little for the keyboard, which isn't the user moving it. */
export function usePanTo() {
  const { getViewport, setViewport } = useReactFlow()
  const { viewportStore } = useReactFlowStoreApi()
  return (viewport: Viewport) => {
    const last = lastShown.get(viewportStore)
    if (last && isSamePlace(last.viewport, getViewport())) last.viewport = viewport
    setViewport(viewport)
  }
}

/** A canvas that glides somewhere may end next to it. */
const isSamePlace = (a: Viewport, b: Viewport) =>
  Math.hypot(a.x - b.x, a.y - b.y) < 1 && Math.abs(a.zoom - b.zoom) < 0.001
