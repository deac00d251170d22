import {
  useReactFlow,
  useReactFlowStoreApi,
  useViewportStore,
  type ViewportStore,
} from '@xyflow/react'
import { prefersLessMotion } from '../../../kit/prefersLessMotion'

/** Where videos are made, from the settings to the results. */
export const WORKPLACE = ['step-2', 'output', 'results']

/** Leaves room for the buttons in the corner. */
const PADDING = { top: '16px', right: '24px', bottom: '24px', left: '64px' } as const

/** Tells how much of a step can be seen, from 0 to 1. */
function useVisibleShare() {
  const { getNodesBounds } = useReactFlow()
  return (id: string, { transform: [x, y, zoom], width, height }: ViewportStore) => {
    const bounds = getNodesBounds([id])
    const share = (start: number, length: number, pane: number) =>
      (Math.min(pane, start + length) - Math.max(0, start)) / length
    return Math.min(
      share(bounds.x * zoom + x, bounds.width * zoom, width),
      share(bounds.y * zoom + y, bounds.height * zoom, height),
    )
  }
}

/** Whether the user sees most of a step. */
export function useIsInView(id: string): boolean {
  const visibleShare = useVisibleShare()
  return useViewportStore((view) => visibleShare(id, view) > 0.8)
}

/**
 * For a control that goes as soon as it is pressed: without it, the keyboard would start again at the
 * top of the page.
 */
export const focusNode = (id: string) =>
  document
    .querySelector<HTMLElement>(`.react-flow__node[data-id=${id}] [role=group]`)
    ?.focus({ preventScroll: true })

/** Leads the user to a step of the workplace, which comes into view unless all of the step is there. */
export function useLeadTo() {
  const { fitView } = useReactFlow()
  const { viewportStore } = useReactFlowStoreApi()
  const visibleShare = useVisibleShare()
  return (id: 'output' | 'results') => {
    if (visibleShare(id, viewportStore.getState()) < 1) {
      const duration = prefersLessMotion() ? 0 : 400
      fitView({ nodes: WORKPLACE.map((id) => ({ id })), padding: PADDING, maxZoom: 1, duration })
    }
    focusNode(id)
  }
}
