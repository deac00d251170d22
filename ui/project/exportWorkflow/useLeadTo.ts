/*
 * Gives for each step of the canvas the groups of steps that may be shown with it, from all five
 * down to the step alone, and hands that lookup to `useLeadToStep`.
 */
import type { CanvasView } from '../../kit/canvas/canvasView'
import { useLeadToStep } from '../../kit/canvas/useLeadToStep'

const MAKING = ['videos', 'edit', 'export']
const ALL = [...MAKING, 'results', 'next']

const VIEWS = {
  videos: [ALL, MAKING, ['videos', 'edit'], ['videos']],
  edit: [ALL, MAKING, ['edit', 'export'], ['edit']],
  export: [ALL, MAKING, ['edit', 'export'], ['export']],
  results: [
    ALL,
    [...MAKING, 'results'],
    ['edit', 'export', 'results'],
    ['export', 'results'],
    ['results'],
  ],
  next: [ALL, ['results', 'next'], ['next']],
} satisfies Record<string, CanvasView>

export const viewOf = (id: keyof typeof VIEWS): CanvasView => VIEWS[id]

export const useLeadTo = () => useLeadToStep(viewOf)
