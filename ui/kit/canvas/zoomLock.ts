import { createAtom } from '@xstate/store-react'
import { z } from 'zod'
import { recall } from '../remember'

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
  return recall(KEY, z.coerce.number().positive().nullable().catch(null))
}
