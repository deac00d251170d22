import {
  useReactFlow,
  useReactFlowStoreApi,
  useViewportStore,
  type ViewportStore,
} from '@xyflow/react'
import { POOL_KEYS, type PoolKey } from '../../../../common/videos'
import type { Scene } from '../../../kit/canvas/sceneView'
import { useShowScene } from '../../../kit/canvas/useShowScene'
import { useBatch } from './videoWorkflow'

/** Where videos are made, from the settings to the results. */
const WORKPLACE = ['step-2', 'combine', 'output', 'results']

const CLIPS = [['reset', 'step-1', ...POOL_KEYS]]

const MAKING = ['step-3', 'output', 'results']

const SCENES: Record<string, Scene> = {
  output: [WORKPLACE, MAKING, ['step-3', 'output']],
  results: [WORKPLACE, MAKING, ['results']],
  next: [['results', 'next'], ['next']],
}

const sceneOf = (id: string) => SCENES[id] ?? CLIPS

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

/** Leads the user to a step, which comes into view unless all of the step is there. */
export function useLeadTo() {
  const showScene = useShowScene()
  const { viewportStore } = useReactFlowStoreApi()
  const visibleShare = useVisibleShare()
  return (id: PoolKey | 'output' | 'results' | 'next') => {
    if (visibleShare(id, viewportStore.getState()) < 1) showScene(sceneOf(id))
    focusNode(id)
  }
}

/** Where the user goes on. */
export const useDueScene = (): Scene => {
  const isIdle = useBatch((batch) => batch.matches({ run: 'idle' }))
  const canGenerate = useBatch(({ context }) => Boolean(context.maxOutputCount))
  return sceneOf(isIdle ? (canGenerate ? 'output' : 'vOpen') : 'results')
}
