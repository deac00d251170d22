/** Keys that make the browser do something of its own, such as to open, search, print or reload. */
const BROWSER_KEYS =
  /^((Ctrl\+)?(Shift\+)?F[35]|F1|F7|F12|Shift\+ESCAPE|Alt\+Shift\+P|Ctrl\+(Shift\+)?[DFGHIJNOPRSTU]|Ctrl\+Shift\+(C|DELETE))$/

/** Outside of any text, the browser would take back what was last typed somewhere, maybe out of view. */
const STEP_KEYS = /^Ctrl\+((Shift\+)?Z|Y)$/

const TEXTS = 'textarea, input:not([type=checkbox], [type=radio], [type=range]), [contenteditable]'

function isInText(event: Event) {
  const [target] = event.composedPath()
  return target instanceof Element && target.matches(TEXTS)
}

function keysOf({ ctrlKey, metaKey, altKey, shiftKey, key }: KeyboardEvent) {
  const held = [(ctrlKey || metaKey) && 'Ctrl', altKey && 'Alt', shiftKey && 'Shift']
  return [...held.filter(Boolean), key.toUpperCase()].join('+')
}

/** Makes the browser's window behave as an application's own. */
export function behaveAsApplication() {
  hideInsteadOfClosing()
  addEventListener('keydown', (event) => {
    const keys = keysOf(event)
    if (BROWSER_KEYS.test(keys) || (STEP_KEYS.test(keys) && !isInText(event))) {
      event.preventDefault()
    }
  })
  // The browser's menu stays where it helps: to copy and to paste.
  addEventListener('contextmenu', (event) => {
    if (!isInText(event) && getSelection()?.isCollapsed !== false) event.preventDefault()
  })
}

/**
 * The browser asks the page before it closes the window. The host answers "stay" for the user and
 * hides the window, so that the page goes on working. A reload by the page itself goes through.
 */
function hideInsteadOfClosing() {
  let leaving = false
  navigation.addEventListener('navigate', (event) => {
    leaving ||= event.navigationType === 'reload'
  })
  addEventListener('beforeunload', (event) => {
    if (leaving) event.stopImmediatePropagation()
    else event.preventDefault()
  })
}
