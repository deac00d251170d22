import type { AnyRouter } from '@tanstack/react-router'

/** After a link the keyboard goes on at the new screen's heading, not at the top of the page. */
export function focusNewScreens(router: AnyRouter): void {
  router.subscribe('onRendered', ({ fromLocation, pathChanged }) => {
    if (!fromLocation || !pathChanged) return
    const main = document.querySelector('main')
    // The screen may have a better place for it, such as a field, or lie behind a dialog.
    if (!main || main.contains(document.activeElement) || main.closest('[aria-hidden=true]')) return
    const start = main.querySelector('h1') ?? main
    start.tabIndex = -1
    start.focus()
  })
}
