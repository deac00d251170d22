import type { AnyRouter } from '@tanstack/react-router'

/** Lets the keyboard go on at the screen's heading, not at the top of the page. */
export function focusScreen(options?: FocusOptions): void {
  const main = document.querySelector('main')
  // The screen may have a better place for it, such as a field, or lie behind a dialog.
  if (!main || main.contains(document.activeElement) || main.closest('[aria-hidden=true]')) return
  const start = main.querySelector('h1') ?? main
  start.tabIndex = -1
  start.focus(options)
}

/** The keyboard goes on in the screen that a link leads to. */
export function focusNewScreens(router: AnyRouter): void {
  router.subscribe('onRendered', ({ fromLocation, pathChanged }) => {
    if (fromLocation && pathChanged) focusScreen()
  })
}
