/*
 * Names the groups of canvas steps through which the view leads to a target step, each list
 * starting with the whole canvas and narrowing to the step itself; for results it goes from nine
 * ids to five, three and one.
 */
import type { Scene } from '../../../kit/canvas/sceneView'
import { useLeadToStep } from '../../../kit/canvas/useLeadToStep'

const VIDEOS = ['step-1', 'videos']
const EDITING = ['step-2', 'edit']
const SAVING = ['step-3', 'export']
const ALL = ['reset', ...VIDEOS, ...EDITING, ...SAVING, 'results', 'next']

const SCENES = {
  videos: [ALL, [...VIDEOS, ...EDITING, ...SAVING], [...VIDEOS, ...EDITING], VIDEOS],
  export: [ALL, [...VIDEOS, ...EDITING, ...SAVING], [...EDITING, ...SAVING], SAVING],
  results: [ALL, [...EDITING, ...SAVING, 'results'], [...SAVING, 'results'], ['results']],
  next: [ALL, ['results', 'next'], ['next']],
} satisfies Record<string, Scene>

export const sceneOf = (id: keyof typeof SCENES): Scene => SCENES[id]

export const useLeadTo = () => useLeadToStep(sceneOf)
