import { createAtom } from '@xstate/store-react'

const KEY = 'quorvane:canvas-zoom-lock'

/** The zoom that every workflow opens with; null leaves it to the size of the pane. */
export const zoomLock = createAtom(storedZoom())

export function storeZoomLock(zoom: number | null): void {
  try {
    if (zoom === null) localStorage.removeItem(KEY)
    else localStorage.setItem(KEY, String(zoom))
  } catch {
    // The next canvas then opens as before.
  }
  zoomLock.set(storedZoom())
}

function storedZoom() {
  try {
    const zoom = Number(localStorage.getItem(KEY))
    return Number.isFinite(zoom) && zoom > 0 ? zoom : null
  } catch {
    return null
  }
}
