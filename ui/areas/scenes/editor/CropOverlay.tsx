import { type PointerEvent, useState } from 'react'
import type { CropRect } from '../../../../common/media'
import {
  CROP_ALL_HANDLES,
  CROP_CORNER_HANDLES,
  type CropHandle,
  moveCrop,
  type Point,
  resizeCropFree,
  resizeCropLocked,
} from './cropDrag'

interface CropOverlayProps {
  crop: CropRect
  /** How many times as wide as high the crop stays, in fractions of the frame; null for a free one. */
  lockedAspect: number | null
  disabled: boolean
  /** The point of the frame that lies at this place of the window. */
  toLocal(clientX: number, clientY: number): Point
  /** Told once a drag has ended. */
  onChange(crop: CropRect): void
}

interface Drag {
  /** Null while the whole crop is moved. */
  handle: CropHandle | null
  from: Point
  /** Null until the pointer has moved. */
  crop: CropRect | null
}

const percent = (fraction: number) => `${fraction * 100}%`

const place = ({ x, y, width, height }: CropRect) => ({
  left: percent(x),
  top: percent(y),
  width: percent(width),
  height: percent(height),
})

/** The frame that the user lays around what is to stay of the picture. */
export function CropOverlay({ crop, lockedAspect, disabled, toLocal, onChange }: CropOverlayProps) {
  const [drag, setDrag] = useState<Drag | null>(null)
  const shown = place(drag?.crop ?? crop)

  const startDrag = (handle: CropHandle | null) => (event: PointerEvent) => {
    event.stopPropagation()
    if (disabled) return
    event.currentTarget.setPointerCapture(event.pointerId)
    setDrag({ handle, from: toLocal(event.clientX, event.clientY), crop: null })
  }

  function moveTo({ clientX, clientY }: PointerEvent) {
    if (!drag) return
    const { handle, from } = drag
    const to = toLocal(clientX, clientY)
    const moved = () => {
      if (!handle) return moveCrop(crop, from, to)
      if (lockedAspect === null) return resizeCropFree(crop, handle, to)
      return resizeCropLocked(crop, handle, to, lockedAspect)
    }
    setDrag({ ...drag, crop: moved() })
  }

  function endDrag() {
    if (drag?.crop) onChange(drag.crop)
    setDrag(null)
  }

  return (
    <>
      <div className="pointer-events-none absolute inset-0 overflow-hidden">
        <div
          className="absolute forced-color-adjust-none shadow-[0_0_0_100vmax_rgb(0_0_0/60%)]"
          style={shown}
        />
      </div>
      <div
        data-slot="crop"
        className="absolute cursor-move touch-none border border-white"
        style={shown}
        onPointerDown={startDrag(null)}
        onPointerMove={moveTo}
        onPointerUp={endDrag}
        onPointerCancel={() => setDrag(null)}
      >
        <div className="absolute inset-y-0 left-1/3 w-1/3 border-white/40 border-x" />
        <div className="absolute inset-x-0 top-1/3 h-1/3 border-white/40 border-y" />
        {(lockedAspect === null ? CROP_ALL_HANDLES : CROP_CORNER_HANDLES).map((handle) => (
          <div
            key={`${handle.x} ${handle.y}`}
            className="-translate-1/2 after:-inset-2 absolute size-3 cursor-crosshair touch-none border border-black/60 bg-white after:absolute"
            style={{ left: percent(handle.x), top: percent(handle.y) }}
            onPointerDown={startDrag(handle)}
          />
        ))}
      </div>
    </>
  )
}
