import type { Scene } from '../../kit/canvas/sceneView'
import { useLeadToStep } from '../../kit/canvas/useLeadToStep'

const VIDEOS = ['step-1', 'videos']
const EDITING = ['step-2', 'edit']
const EXPORTING = ['step-3', 'export']
const ALL = ['reset', ...VIDEOS, ...EDITING, ...EXPORTING, 'results', 'next']

const SCENES = {
  videos: [ALL, [...VIDEOS, ...EDITING, ...EXPORTING], [...VIDEOS, ...EDITING], VIDEOS],
  export: [ALL, [...VIDEOS, ...EDITING, ...EXPORTING], [...EDITING, ...EXPORTING], EXPORTING],
  results: [ALL, [...EDITING, ...EXPORTING, 'results'], [...EXPORTING, 'results'], ['results']],
  next: [ALL, ['results', 'next'], ['next']],
} satisfies Record<string, Scene>

export const sceneOf = (id: keyof typeof SCENES): Scene => SCENES[id]

export const useLeadTo = () => useLeadToStep(sceneOf)
