import type { Scene } from '../../../kit/canvas/sceneView'
import { useLeadToStep } from '../../../kit/canvas/useLeadToStep'

const VOICE = ['step-1', 'voice']
const SCRIPT = ['step-2', 'text']
const MAKING = [...SCRIPT, 'step-3', 'generate']
const ALL = ['reset', ...VOICE, ...MAKING, 'results', 'next']

/** From the choice of a voice to the button that has it made. */
const BEGINNING: Scene = [ALL, [...VOICE, ...MAKING], [...VOICE, ...SCRIPT], VOICE]

const SCENES = {
  voice: BEGINNING,
  generate: [ALL, [...VOICE, ...MAKING], MAKING, ['step-3', 'generate']],
  results: [
    ...[ALL, [...MAKING, 'results', 'next'], [...SCRIPT, 'results']],
    ...[['results', 'next'], ['results']],
  ],
} satisfies Record<string, Scene>

export const sceneOf = (id: keyof typeof SCENES): Scene => SCENES[id]

export const useLeadTo = () => useLeadToStep(sceneOf)

/** Where the user goes on: with what was just made, or at the beginning. */
export const dueScene = (hasNews: boolean): Scene => sceneOf(hasNews ? 'results' : 'voice')
