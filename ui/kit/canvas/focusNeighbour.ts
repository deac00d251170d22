import { focusNode } from './useLeadToStep'

/** Lets the keyboard go on beside the row that it is about to remove from the list of a step. */
export function focusNeighbour(step: string): void {
  const row = document.activeElement?.closest('li')
  const neighbour = row?.nextElementSibling ?? row?.previousElementSibling
  if (neighbour) neighbour.querySelector<HTMLElement>('button:last-child')?.focus()
  else focusNode(step)
}
