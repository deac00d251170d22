/*
 * Defines the views of the canvas for the steps of the voice workflow. A step's name selects its
 * view through viewOf, which serves both the hook and dueView.
 */
import type { CanvasView } from '../../../kit/canvas/canvasView'
import { useLeadToStep } from '../../../kit/canvas/useLeadToStep'

const PREPARING = ['voice', 'text', 'generate']
const ALL = [...PREPARING, 'results', 'next']

/**
 * Each view lists groups of nodes from the widest to the narrowest, and ends with the step's own
 * node alone.
 */
const VIEWS = {
  voice: [ALL, PREPARING, ['voice', 'text'], ['voice']],
  generate: [ALL, PREPARING, ['text', 'generate'], ['generate']],
  results: [
    ALL,
    [...PREPARING, 'results'],
    ['text', 'generate', 'results'],
    ['text', 'results'],
    ['results'],
  ],
  next: [ALL, ['results', 'next'], ['next']],
} satisfies Record<string, CanvasView>

export const viewOf = (id: keyof typeof VIEWS): CanvasView => VIEWS[id]

export const useLeadTo = () => useLeadToStep(viewOf)

/** Where the user goes on: with what was just made, or at the beginning. */
export const dueView = (hasNews: boolean): CanvasView => viewOf(hasNews ? 'results' : 'voice')
