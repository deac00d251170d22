import { isBehindDialog } from './isBehindDialog'

/** Lets the keyboard go on at the screen's heading, not at the top of the page. */
export function focusScreen(options?: FocusOptions): void {
  const screen = document.querySelector('[data-slot=screen]') ?? document.querySelector('main')
  if (!(screen instanceof HTMLElement) || isBehindDialog(screen)) return
  // The screen may hold a better place, such as a field. It is none itself, though Tab leads to it.
  const focused = document.activeElement
  if (focused !== screen && screen.contains(focused)) return
  const heading = screen.querySelector('h1')
  const start = heading ?? screen
  start.tabIndex = -1
  start.focus(heading ? options : { ...options, focusVisible: false })
  if (!heading) focusHeadingOnceThere(screen, options)
}

/** Some screens show their heading late, as a project does that has to be opened first. */
function focusHeadingOnceThere(screen: HTMLElement, options?: FocusOptions) {
  const waiting = new MutationObserver(() => {
    const hasMovedOn = document.activeElement !== screen
    if (!hasMovedOn && !screen.querySelector('h1')) return
    waiting.disconnect()
    if (!hasMovedOn) focusScreen(options)
  })
  waiting.observe(screen, { childList: true, subtree: true })
}
