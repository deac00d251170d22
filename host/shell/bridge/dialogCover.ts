/** What presses and keys act by; the end of a drag that has begun before goes through. */
const ACTS = [
  ...['pointerdown', 'mousedown', 'touchstart', 'click', 'dblclick', 'auxclick', 'contextmenu'],
  'keydown',
]

/** Within this time, a dialog comes up, also where the system gives it no keyboard. */
const LONGEST_START_MS = 3000

/**
 * While the system shows a dialog, the page takes no presses, so that all beneath it stays as it is.
 * `onPress` hears of them, but not while the dialog is still coming up, and whether that has taken the
 * keyboard. The returned function takes whether there is one.
 */
export function coverBeneathDialogs(onPress: (hasKeyboard: boolean) => void) {
  let isCovered = false
  let hasComeUp = false
  let begun = 0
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
    const isUp = hasComeUp || performance.now() - begun > LONGEST_START_MS
    if (event.type !== 'pointerdown' || !isUp) return
    onPress(hasComeUp)
    begin() // for the press shows it anew
  }
  for (const act of ACTS) addEventListener(act, stop, { capture: true, passive: false })

  return (isOpen: boolean) => {
    if (isOpen && !isCovered) begin()
    isCovered = isOpen
  }
}
