/** The splash covers the page until the first checks are done. */
export async function hideSplash(): Promise<void> {
  const splash = document.getElementById('splash')
  if (!splash) return
  splash.style.pointerEvents = 'none' // whoever is quick presses what appears below
  // Not a transition: its end is never reported where the system asks for reduced motion.
  await splash.animate({ opacity: 0 }, { duration: 300, easing: 'ease-out', fill: 'forwards' })
    .finished
  splash.remove()
}
