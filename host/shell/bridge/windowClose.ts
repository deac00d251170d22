/**
 * The user's close command only hides the window, and the page goes on working. The browser asks
 * the page before it closes; the host then answers that question with "stay" and hides the window.
 * A reload that the page itself asks for goes through.
 */
export function keepPageWhenWindowCloses() {
  let leaving = false
  navigation.addEventListener('navigate', (event) => {
    leaving ||= event.navigationType === 'reload'
  })
  addEventListener('beforeunload', (event) => {
    if (!leaving) event.preventDefault()
  })
  // The reload keys would look like a close.
  addEventListener('keydown', (event) => {
    const isReload =
      event.key === 'F5' || ((event.ctrlKey || event.metaKey) && /^r$/i.test(event.key))
    if (isReload) event.preventDefault()
  })
}
