import type { AnyRouter } from '@tanstack/react-router'
import { focusScreen } from '../kit/focusScreen'

/** The keyboard goes on in the screen that a link leads to. */
export function focusNewScreens(router: AnyRouter): void {
  router.subscribe('onRendered', ({ fromLocation, pathChanged }) => {
    if (fromLocation && pathChanged) focusScreen()
  })
}
