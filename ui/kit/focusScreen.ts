/** Lets the keyboard go on at the screen's heading, not at the top of the page. */
export function focusScreen(options?: FocusOptions): void {
  const main = document.querySelector('main')
  // The screen may have a better place for it, such as a field, or lie behind a dialog.
  if (!main || main.contains(document.activeElement) || main.closest('[aria-hidden=true]')) return
  const start = main.querySelector('h1') ?? main
  start.tabIndex = -1
  start.focus(options)
}
