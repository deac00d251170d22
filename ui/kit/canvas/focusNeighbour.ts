import { buttonBeside } from '../buttonBeside'
import { focusNode } from './useLeadToStep'

/** Lets the keyboard go on beside the row that it is about to remove from the list of a step. */
export function focusNeighbour(step: string): void {
  const target = buttonBeside(document.activeElement?.closest('li'))
  if (target) target.focus()
  else focusNode(step)
}
