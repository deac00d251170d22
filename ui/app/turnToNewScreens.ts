import type { AnyRouter } from '@tanstack/react-router'
import { focusScreen } from '../kit/focusScreen'

/** The screen that a link leads to is seen from its top, and the keyboard goes on in it. */
export function turnToNewScreens(router: AnyRouter): void {
  router.subscribe('onRendered', ({ fromLocation, pathChanged }) => {
    if (!fromLocation || !pathChanged) return
    document.querySelector('[data-slot=screen]')?.scrollTo(0, 0)
    focusScreen()
  })
}
