import { createChanges } from './changes'

const KEY = 'quorvane:canvas-zoom-lock'

const changes = createChanges()
export const subscribeZoomLock = changes.subscribe

/** The zoom that every workflow opens with; null leaves it to the size of the pane. */
export function readZoomLock(): number | null {
  try {
    const zoom = Number(localStorage.getItem(KEY))
    return Number.isFinite(zoom) && zoom > 0 ? zoom : null
  } catch {
    return null
  }
}

export function storeZoomLock(zoom: number | null): void {
  try {
    if (zoom === null) localStorage.removeItem(KEY)
    else localStorage.setItem(KEY, String(zoom))
  } catch {
    // The next canvas then opens as before.
  }
  changes.notify()
}
