/*
 * Defines which workflow steps are to be seen together when the user is led to one of them, and
 * offers the hook that leads there.
 */
import type { CanvasView } from '../../../kit/canvas/canvasView'
import { useLeadToStep } from '../../../kit/canvas/useLeadToStep'

// What stands below the settings begins with its button, which is seen with them.
const PREPARING = ['account', 'videos', 'settings']
const ALL = [...PREPARING, 'results']
const WORKING = ['videos', 'settings', 'results']

/**
 * Each step's lists run from the most steps to the step alone: `post` goes from five ids down to
 * one, the others from four. Every list contains the step itself.
 */
const VIEWS = {
  account: [ALL, PREPARING, ['account', 'videos'], ['account']],
  videos: [ALL, PREPARING, ['videos', 'settings'], ['videos']],
  settings: [ALL, PREPARING, ['videos', 'settings'], ['settings']],
  post: [
    [...ALL, 'post'],
    [...PREPARING, 'post'],
    ['settings', 'post', 'results'],
    ['settings', 'post'],
    ['post'],
  ],
  results: [ALL, WORKING, ['settings', 'results'], ['results']],
} satisfies Record<string, CanvasView>

export const viewOf = (id: keyof typeof VIEWS): CanvasView => VIEWS[id]

export const useLeadTo = () => useLeadToStep(viewOf)
