import type { CanvasView } from '../../../kit/canvas/canvasView'
import { useLeadToStep } from '../../../kit/canvas/useLeadToStep'

const ACCOUNTS = ['step-1', 'account']
const VIDEOS = ['step-2', 'videos']
const SETTINGS = ['step-3', 'settings']
const POST = ['step-4', 'post']
const ALL = ['reset', ...ACCOUNTS, ...VIDEOS, ...SETTINGS, ...POST, 'results']

const VIEWS = {
  account: [ALL, [...ACCOUNTS, ...VIDEOS, ...SETTINGS], [...ACCOUNTS, ...VIDEOS], ACCOUNTS],
  videos: [ALL, [...ACCOUNTS, ...VIDEOS, ...SETTINGS], [...VIDEOS, ...SETTINGS], VIDEOS],
  settings: [ALL, [...VIDEOS, ...SETTINGS, ...POST], [...VIDEOS, ...SETTINGS], SETTINGS],
  post: [ALL, [...SETTINGS, ...POST, 'results'], [...POST, 'results'], POST],
  results: [ALL, [...SETTINGS, ...POST, 'results'], [...POST, 'results'], ['results']],
} satisfies Record<string, CanvasView>

export const viewOf = (id: keyof typeof VIEWS): CanvasView => VIEWS[id]

export const useLeadTo = () => useLeadToStep(viewOf)
