/** What presses and keys act by; the end of a drag that has begun before goes through. */
const ACTS = [
  ...['pointerdown', 'mousedown', 'touchstart', 'click', 'dblclick', 'auxclick', 'contextmenu'],
  'keydown',
]

/** Within this time, a dialog usually comes up, also where the system gives it no keyboard. */
const USUAL_START_MS = 3000

/**
 * While the system shows a dialog, the page takes no presses, so that all beneath it stays as it is.
 * `onPress` hears of them, but not while the dialog is still coming up, and whether that has taken the
 * keyboard. The returned function takes whether there is one.
 */
export function coverBeneathDialogs(onPress: (hasKeyboard: boolean) => void) {
  let isCovered = false
  let hasComeUp = false
  let begun = 0
  let longestStartMs = USUAL_START_MS
  function begin() {
    hasComeUp = !document.hasFocus() // else it still has to take the keyboard
    begun = performance.now()
  }
  addEventListener('blur', () => {
    hasComeUp = true
  })
  function stop(event: Event) {
    if (!isCovered) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const isUp = hasComeUp || performance.now() - begun > longestStartMs
    if (event.type !== 'pointerdown' || !isUp) return
    onPress(hasComeUp)
    if (!hasComeUp) longestStartMs *= 2 // on a slow computer, it would be ended before it is there
    begin() // for the press shows it anew
  }
  for (const act of ACTS) addEventListener(act, stop, { capture: true, passive: false })

  return (isOpen: boolean) => {
    if (isOpen && !isCovered) {
      longestStartMs = USUAL_START_MS
      begin()
    }
    isCovered = isOpen
  }
}
