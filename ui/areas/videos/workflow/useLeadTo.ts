import { useAtom } from '@xstate/store-react'
import { POOL_KEYS, type PoolKey } from '../../../../common/videos'
import type { CanvasView } from '../../../kit/canvas/canvasView'
import { useLeadToStep } from '../../../kit/canvas/useLeadToStep'
import { hasEnoughFiles } from '../work/pools'
import { useBatch, useMediaPool, useVideoWorkflow } from './videoWorkflow'

/** Where videos are made, from the settings to the results. */
const WORKPLACE = ['combine', 'output', 'results']

const CLIPS = [['media', ...POOL_KEYS]]
const VOICES = [...CLIPS, POOL_KEYS, ['aOpen', 'aBody', 'aEnd']]

/** Where the notes below the button need more room than there is. */
const BUTTON_AND_RESULTS = ['combine', 'results']

/** With the settings first: whoever misses these makes silent videos. */
const MAKING = [WORKPLACE, BUTTON_AND_RESULTS, ['combine', 'output']]

const VIEWS: Record<string, CanvasView> = {
  aOpen: VOICES,
  aBody: VOICES,
  aEnd: [...VOICES, ['aEnd']],
  output: [...MAKING, ['output']],
  results: [WORKPLACE, BUTTON_AND_RESULTS, ['results']],
  next: [['results', 'next'], ['next']],
}

export type StepId = PoolKey | 'output' | 'results' | 'next'

export const viewOf = (id: StepId) => VIEWS[id] ?? CLIPS

export const useLeadTo = () => useLeadToStep(viewOf)

/**
 * Where the user goes on: with what another tool has just put here, and with clips for each section where
 * videos are made.
 */
export const useDueView = (): CanvasView => {
  const [arrival] = useAtom(useVideoWorkflow().arrivals).keys()
  const canGoOn = useMediaPool(({ pools }) => hasEnoughFiles(pools))
  const isIdle = useBatch((batch) => batch.matches({ run: 'idle' }))
  if (arrival) return viewOf(arrival)
  if (!isIdle) return viewOf('results')
  return canGoOn ? MAKING : viewOf('vOpen')
}
