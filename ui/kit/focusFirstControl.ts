/**
 * Lets the keyboard go on at the first control there, but for those of its heading. What a text field says is
 * selected, so that typing replaces it.
 */
export function focusFirstControl(place: Element | null): void {
  const controls = place?.querySelectorAll<HTMLElement>('button, input, textarea') ?? []
  const first = [...controls].find(
    (control) => control.matches(':enabled:not([aria-hidden=true])') && !control.closest('header'),
  )
  first?.focus({ preventScroll: true })
  if (first instanceof HTMLTextAreaElement) first.select()
}
