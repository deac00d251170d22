/** Where the keyboard can go on when this row of a list is removed: the last button of a row beside it. */
export function buttonBeside(row: Element | null | undefined): HTMLElement | null | undefined {
  const neighbour = row?.nextElementSibling ?? row?.previousElementSibling
  return neighbour?.querySelector<HTMLElement>('button:last-child')
}
