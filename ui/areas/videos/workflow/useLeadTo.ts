import { POOL_KEYS, type PoolKey } from '../../../../common/videos'
import type { CanvasView } from '../../../kit/canvas/canvasView'
import { useLeadToStep } from '../../../kit/canvas/useLeadToStep'
import { hasEnoughFiles } from '../work/pools'
import { useBatch, useMediaPool } from './videoWorkflow'

/** Where videos are made, from the settings to the results. */
const WORKPLACE = ['step-2', 'combine', 'output', 'results']

const CLIPS = [['reset', 'step-1', ...POOL_KEYS]]

const MAKING = ['step-3', 'output', 'results']

const VIEWS: Record<string, CanvasView> = {
  output: [WORKPLACE, MAKING, ['step-3', 'output']],
  results: [WORKPLACE, MAKING, ['results']],
  next: [['results', 'next'], ['next']],
}

export type StepId = PoolKey | 'output' | 'results' | 'next'

export const viewOf = (id: StepId) => VIEWS[id] ?? CLIPS

export const useLeadTo = () => useLeadToStep(viewOf)

/** Where the user goes on: with clips for each section that is where videos are made. */
export const useDueView = (): CanvasView => {
  const canGoOn = useMediaPool(({ pools }) => hasEnoughFiles(pools))
  const isIdle = useBatch((batch) => batch.matches({ run: 'idle' }))
  return viewOf(canGoOn || !isIdle ? 'results' : 'vOpen')
}
