/** Lets the keyboard go on at the screen's heading, not at the top of the page. */
export function focusScreen(options?: FocusOptions): void {
  const screen = document.querySelector('[data-slot=screen]') ?? document.querySelector('main')
  // The screen may have a better place for it, such as a field, or lie behind a dialog.
  if (!screen || screen.contains(document.activeElement) || screen.closest('[aria-hidden=true]')) {
    return
  }
  const start = screen.querySelector<HTMLElement>('h1') ?? (screen as HTMLElement)
  start.tabIndex = -1
  start.focus(options)
}
