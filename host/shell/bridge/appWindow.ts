/** Keys with Ctrl or Command that make the browser open, save, print or reload something. */
const BROWSER_KEYS = new Set(['d', 'g', 'h', 'j', 'n', 'o', 'p', 'r', 's', 't', 'u'])

/** Makes the browser's window behave as an application's own. */
export function behaveAsApplication() {
  hideInsteadOfClosing()
  addEventListener('keydown', (event) => {
    const isBrowserKey =
      (event.ctrlKey || event.metaKey) && BROWSER_KEYS.has(event.key.toLowerCase())
    if (isBrowserKey || event.key === 'F5') event.preventDefault()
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
