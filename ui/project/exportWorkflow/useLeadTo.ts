import type { CanvasView } from '../../kit/canvas/canvasView'
import { useLeadToStep } from '../../kit/canvas/useLeadToStep'

const VIDEOS = ['step-1', 'videos']
const EDITING = ['step-2', 'edit']
const EXPORTING = ['step-3', 'export']
const ALL = ['reset', ...VIDEOS, ...EDITING, ...EXPORTING, 'results', 'next']

const VIEWS = {
  videos: [ALL, [...VIDEOS, ...EDITING, ...EXPORTING], [...VIDEOS, ...EDITING], VIDEOS],
  export: [ALL, [...VIDEOS, ...EDITING, ...EXPORTING], [...EDITING, ...EXPORTING], EXPORTING],
  results: [ALL, [...EDITING, ...EXPORTING, 'results'], [...EXPORTING, 'results'], ['results']],
  next: [ALL, ['results', 'next'], ['next']],
} satisfies Record<string, CanvasView>

export const viewOf = (id: keyof typeof VIEWS): CanvasView => VIEWS[id]

export const useLeadTo = () => useLeadToStep(viewOf)
