import {
  useNodesStore,
  useReactFlow,
  useReactFlowStoreApi,
  useViewportStore,
  type ViewportStore,
} from '@xyflow/react'
import type { CanvasView } from './canvasView'
import { useKeepView, useShowView, useViewportFor } from './useShowView'

/** Tells how much of a step can be seen, or of its beginning, from 0 to 1. */
function useVisibleShare() {
  const { getNodesBounds } = useReactFlow()
  return (
    id: string,
    { transform: [x, y, zoom], width, height }: ViewportStore,
    beginning = Infinity,
  ) => {
    const bounds = getNodesBounds([id])
    const share = (start: number, length: number, pane: number) =>
      (Math.min(pane, start + length) - Math.max(0, start)) / length
    return Math.min(
      share(bounds.x * zoom + x, bounds.width * zoom, width),
      share(bounds.y * zoom + y, Math.min(bounds.height, beginning) * zoom, height),
    )
  }
}

/** Steps grow, and make way for each other. */
function useFollowStep(id: string) {
  useNodesStore(({ nodeLookup }) => nodeLookup.get(id)?.position.y)
  useNodesStore(({ nodeLookup }) => nodeLookup.get(id)?.measured.height)
}

/** Whether the user sees most of a step, or of what can be seen of it where its view leads to. */
export function useIsInView(id: string, view?: CanvasView): boolean {
  const visibleShare = useVisibleShare()
  const viewportFor = useViewportFor()
  useFollowStep(id)
  return useViewportStore((now) => {
    const there = view && viewportFor(view)
    const most = there ? visibleShare(id, { ...now, transform: [there.x, there.y, there.zoom] }) : 1
    return visibleShare(id, now) > 0.8 * most
  })
}

/** Whether the user sees a step down to this many pixels, such as a button with which it begins. */
export function useSeesBeginning(id: string, height: number): boolean {
  const visibleShare = useVisibleShare()
  useFollowStep(id)
  return useViewportStore((now) => visibleShare(id, now, height) > 0.99)
}

/**
 * For a control that goes as soon as it is pressed: without it, the keyboard would start again at the
 * top of the page.
 */
export const focusNode = (id: string) =>
  document
    .querySelector<HTMLElement>(`.react-flow__node[data-id=${id}] [role=group]`)
    ?.focus({ preventScroll: true })

/** Leads the user to a step, and shows the view that it belongs to unless all of the step is there. */
export function useLeadToStep<Id extends string>(viewOf: (id: Id) => CanvasView) {
  const showView = useShowView()
  const keepView = useKeepView()
  const { viewportStore } = useReactFlowStoreApi()
  const visibleShare = useVisibleShare()
  return (id: Id) => {
    const isSeen = visibleShare(id, viewportStore.getState()) === 1
    if (isSeen) keepView(viewOf(id))
    else showView(viewOf(id))
    focusNode(id)
  }
}

/** Whether the user sees anything of a step, and so maybe its button. */
export function useTouchesView(id: string): boolean {
  const visibleShare = useVisibleShare()
  useFollowStep(id)
  return useViewportStore((now) => visibleShare(id, now) > 0)
}
