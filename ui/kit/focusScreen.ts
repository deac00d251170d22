/** Lets the keyboard go on at the screen's heading, not at the top of the page. */
export function focusScreen(options?: FocusOptions): void {
  const screen = document.querySelector('[data-slot=screen]') ?? document.querySelector('main')
  if (!screen || screen.closest('[aria-hidden=true]')) return // it lies behind a dialog
  // The screen may hold a better place, such as a field. It is none itself, though Tab leads to it.
  const focused = document.activeElement
  if (focused !== screen && screen.contains(focused)) return
  const start = screen.querySelector<HTMLElement>('h1') ?? (screen as HTMLElement)
  start.tabIndex = -1
  start.focus(options)
}
