/** The splash covers the page until the first checks are done. */
export async function hideSplash(): Promise<void> {
  const splash = document.getElementById('splash')
  if (!splash) return
  splash.dataset.leaving = ''
  // Also its fan, if that is still unfolding. Where the system asks for less motion there is nothing to wait for.
  const transitions = splash
    .getAnimations({ subtree: true })
    .filter((animation) => animation instanceof CSSTransition)
  await Promise.allSettled(transitions.map(({ finished }) => finished))
  splash.remove()
}
