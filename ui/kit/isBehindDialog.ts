/** Whether the user can't get at an element until they have closed what is in front of it. */
export const isBehindDialog = (element: Element | null): boolean =>
  Boolean(element?.closest('[aria-hidden=true]'))
