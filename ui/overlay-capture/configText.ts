/** The settings that the host puts into the page, as soon as they are there. */
export const configText = () =>
  new Promise<string>((resolve) => {
    const given = window.__OVERLAY_CFG__
    if (given !== undefined) resolve(given)
    else Object.defineProperty(window, '__OVERLAY_CFG__', { set: resolve })
  })
