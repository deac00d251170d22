import type { CanvasView } from '../../../kit/canvas/canvasView'
import { useLeadToStep } from '../../../kit/canvas/useLeadToStep'

const VOICE = ['step-1', 'voice']
const SCRIPT = ['step-2', 'text']
const MAKING = [...SCRIPT, 'step-3', 'generate']
const ALL = ['reset', ...VOICE, ...MAKING, 'results', 'next']

/** From the choice of a voice to the button that has it made. */
const BEGINNING: CanvasView = [ALL, [...VOICE, ...MAKING], [...VOICE, ...SCRIPT], VOICE]

const VIEWS = {
  voice: BEGINNING,
  generate: [ALL, [...VOICE, ...MAKING], MAKING, ['step-3', 'generate']],
  results: [
    ...[ALL, [...MAKING, 'results', 'next'], [...SCRIPT, 'results']],
    ...[['results', 'next'], ['results']],
  ],
} satisfies Record<string, CanvasView>

export const viewOf = (id: keyof typeof VIEWS): CanvasView => VIEWS[id]

export const useLeadTo = () => useLeadToStep(viewOf)

/** Where the user goes on: with what was just made, or at the beginning. */
export const dueView = (hasNews: boolean): CanvasView => viewOf(hasNews ? 'results' : 'voice')
