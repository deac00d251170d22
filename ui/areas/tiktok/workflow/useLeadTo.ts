import type { CanvasView } from '../../../kit/canvas/canvasView'
import { useLeadToStep } from '../../../kit/canvas/useLeadToStep'

const PREPARING = ['account', 'videos', 'settings', 'post']
const ALL = [...PREPARING, 'results']

const VIEWS = {
  account: [ALL, PREPARING, ['account', 'videos'], ['account']],
  videos: [ALL, PREPARING, ['videos', 'settings'], ['videos']],
  settings: [ALL, PREPARING, ['videos', 'settings'], ['settings']],
  post: [ALL, PREPARING, ['settings', 'post', 'results'], ['post', 'results'], ['post']],
  results: [ALL, ['settings', 'post', 'results'], ['settings', 'results'], ['results']],
} satisfies Record<string, CanvasView>

export const viewOf = (id: keyof typeof VIEWS): CanvasView => VIEWS[id]

export const useLeadTo = () => useLeadToStep(viewOf)
