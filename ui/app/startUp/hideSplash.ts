const LONGEST_WAIT_MS = 500
const STEP_MS = 20

const isShown = (selector: string) => document.querySelector(`#root ${selector}`) !== null

/** The splash covers the page until the first checks are done, and there is another screen to see. */
export async function hideSplash(): Promise<void> {
  const splash = document.getElementById('splash')
  if (!splash) return
  splash.style.pointerEvents = 'none' // whoever is quick presses what appears below
  // A session check may come first. It is mostly over before anybody could read that it is running.
  for (let waited = 0; waited < LONGEST_WAIT_MS && !isShown('h1'); waited += STEP_MS) {
    await new Promise((resolve) => setTimeout(resolve, STEP_MS))
  }
  // A start-up screen has the same fan, so that the splash can fade around its own. Over the overview
  // a fading one would only be in the way.
  if (!isShown('[data-slot=screen]')) {
    splash.dataset.leaving = ''
    const transitions = splash
      .getAnimations({ subtree: true })
      .filter((animation) => animation instanceof CSSTransition)
    await Promise.allSettled(transitions.map(({ finished }) => finished))
  }
  splash.remove()
}
