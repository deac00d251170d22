/** The settings that the host puts into the page, as soon as they are there. */
export function configText() {
  const given = window.__OVERLAY_CFG__
  if (typeof given === 'string') return given
  return new Promise<string>((resolve) => {
    Object.defineProperty(window, '__OVERLAY_CFG__', {
      configurable: true,
      set(text) {
        if (typeof text !== 'string') return
        Object.defineProperty(window, '__OVERLAY_CFG__', { value: text, writable: true })
        resolve(text)
      },
    })
  })
}
