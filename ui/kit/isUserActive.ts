/** The window can be seen and has the focus. */
export const isUserActive = (): boolean =>
  document.visibilityState === 'visible' && document.hasFocus()
