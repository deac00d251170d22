import {
  useReactFlow,
  useReactFlowStoreApi,
  useViewportStore,
  type ViewportStore,
} from '@xyflow/react'
import { prefersLessMotion } from '../../kit/prefersLessMotion'

/** Leaves room for the steps' labels, and for the buttons in the corner. */
const PADDING = { top: '56px', right: '24px', bottom: '24px', left: '64px' } as const

/** Tells how much of some steps can be seen, from 0 to 1. */
function useVisibleShare() {
  const { getNodesBounds } = useReactFlow()
  return (ids: string[], { transform: [x, y, zoom], width, height }: ViewportStore) => {
    const bounds = getNodesBounds(ids)
    const share = (start: number, length: number, pane: number) =>
      (Math.min(pane, start + length) - Math.max(0, start)) / length
    return Math.min(
      share(bounds.x * zoom + x, bounds.width * zoom, width),
      share(bounds.y * zoom + y, bounds.height * zoom, height),
    )
  }
}

/** Whether the user sees most of a step. */
export function useIsNodeInView(id: string): boolean {
  const visibleShare = useVisibleShare()
  return useViewportStore((view) => visibleShare([id], view) > 0.8)
}

/**
 * For a control that goes as soon as it is pressed: without it, the keyboard would start again at the
 * top of the page.
 */
export const focusNode = (id: string) =>
  document
    .querySelector<HTMLElement>(`.react-flow__node[data-id=${id}] [role=group]`)
    ?.focus({ preventScroll: true })

/** Leads the user to a step of the workflow, and brings others into view with it. */
export function useShowNodes() {
  const { fitView } = useReactFlow()
  const { viewportStore } = useReactFlowStoreApi()
  const visibleShare = useVisibleShare()
  return (id: string, ...others: string[]) => {
    const ids = [id, ...others]
    if (visibleShare(ids, viewportStore.getState()) < 1) {
      fitView({
        nodes: ids.map((shown) => ({ id: shown })),
        padding: PADDING,
        maxZoom: 1,
        duration: prefersLessMotion() ? 0 : 400,
      })
    }
    focusNode(id)
  }
}
