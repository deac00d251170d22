import { createStore } from '@xstate/store'

const KEY = 'quorvane:canvas-zoom-lock'

/** The zoom that every workflow opens with; null leaves it to the size of the pane. */
export const zoomLock = createStore({
  context: { zoom: storedZoom() },
  on: { stored: () => ({ zoom: storedZoom() }) },
})

export const readZoomLock = (): number | null => zoomLock.get().context.zoom
export const subscribeZoomLock = (listener: () => void) => zoomLock.subscribe(listener).unsubscribe

export function storeZoomLock(zoom: number | null): void {
  try {
    if (zoom === null) localStorage.removeItem(KEY)
    else localStorage.setItem(KEY, String(zoom))
  } catch {
    // The next canvas then opens as before.
  }
  zoomLock.trigger.stored()
}

function storedZoom() {
  try {
    const zoom = Number(localStorage.getItem(KEY))
    return Number.isFinite(zoom) && zoom > 0 ? zoom : null
  } catch {
    return null
  }
}
