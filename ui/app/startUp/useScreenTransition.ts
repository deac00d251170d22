import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { prefersLessMotion } from '../../kit/prefersLessMotion'
import type { AppScreen } from './selectAppScreen'

interface ScreenTransition {
  renderedScreen: AppScreen
  containerRef: RefObject<HTMLDivElement | null>
}

const DURATION_MS = 150

/** Fades from one screen to the next. However often the target changes, the latest one stays. */
export function useScreenTransition(target: AppScreen): ScreenTransition {
  const [renderedScreen, setRenderedScreen] = useState(target)
  const containerRef = useRef<HTMLDivElement>(null)
  const enteredScreen = useRef(target)

  useLayoutEffect(() => {
    const container = containerRef.current
    if (!container) return
    const isSeen = !document.hidden && !document.getElementById('splash')
    const offset = prefersLessMotion() ? 0 : 6
    if (target !== renderedScreen) {
      const change = () => setRenderedScreen(target)
      if (!isSeen) return change()
      // From where an interrupted fade has left the container, since that one goes on below this.
      const leaving = container.animate(
        { opacity: 0, translate: `0 ${-offset}px` },
        { duration: DURATION_MS, easing: 'ease-in', fill: 'forwards' },
      )
      leaving.onfinish = change
      document.addEventListener('visibilitychange', change) // no fade ends in a hidden page
      return () => {
        leaving.onfinish = null
        document.removeEventListener('visibilitychange', change)
      }
    }
    for (const animation of container.getAnimations()) animation.cancel()
    if (enteredScreen.current === target) return
    enteredScreen.current = target
    if (!isSeen) return
    container.animate(
      { opacity: [0, 1], translate: [`0 ${offset}px`, '0 0'] },
      { duration: DURATION_MS, easing: 'ease-out' },
    )
  }, [target, renderedScreen])

  return { renderedScreen, containerRef }
}
