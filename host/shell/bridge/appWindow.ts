/** Keys that make the browser do something of its own, such as to open, search, print or reload. */
const BROWSER_KEYS =
  /^((Ctrl\+)?(Shift\+)?F[35]|F1|F7|F12|Shift\+ESCAPE|Alt\+Shift\+P|Ctrl\+(Shift\+)?[DFGHIJNOPRSTU]|Ctrl\+Shift\+(C|DELETE))$/

function keysOf({ ctrlKey, metaKey, altKey, shiftKey, key }: KeyboardEvent) {
  const held = [(ctrlKey || metaKey) && 'Ctrl', altKey && 'Alt', shiftKey && 'Shift']
  return [...held.filter(Boolean), key.toUpperCase()].join('+')
}

/** Makes the browser's window behave as an application's own. */
export function behaveAsApplication() {
  hideInsteadOfClosing()
  addEventListener('keydown', (event) => {
    if (BROWSER_KEYS.test(keysOf(event))) event.preventDefault()
  })
  // The browser's menu stays where it helps: to copy and to paste.
  addEventListener('contextmenu', (event) => {
    const [target] = event.composedPath()
    const isField =
      target instanceof Element && target.matches('input, textarea, [contenteditable]')
    if (!isField && getSelection()?.isCollapsed !== false) event.preventDefault()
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
