/** Tells the settings that the host puts into the page: those that are there, and all that come later. */
export function watchConfig(draw: (text: string) => void) {
  const given = window.__OVERLAY_CFG__
  Object.defineProperty(window, '__OVERLAY_CFG__', { set: draw })
  if (given !== undefined) draw(given)
}
