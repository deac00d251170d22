import type { PointerEvent } from 'react'
import type { FreeformLayer } from '../../../../common/titles/freeformConfig'
import { useDragged } from '../../../timeline/useDragged'
import { withTheirPapers } from '../design/arrangeTitle'
import { dragGrip, type Grip, moveLayers, type Size } from '../design/layerShape'

/** A hand that presses a button moves so far, in pixels. */
const CLICK_PX = 3

interface StageDrag {
  /** The layer under the pointer. */
  pressed?: string
  /** The layers that change; none while the user draws a frame around some. */
  ids: string[]
  /** Null while layers are moved. */
  grip: Grip | null
  /** Of the image whose grip is dragged. */
  natural: Size
  /** What stays selected beside the layers in the frame. */
  kept: string[]
  /** In pixels of the stage. */
  start: { x: number; y: number }
  dx: number
  dy: number
  isMoving: boolean
}

interface StageDragProps {
  layers: FreeformLayer[]
  /** Those that the user can select by drawing a frame around them. */
  reachable: FreeformLayer[]
  size: Size
  selected: string[]
  onSelect(ids: string[]): void
  /** Told once a drag has ended. */
  onChange(layers: FreeformLayer[]): void
  /** The user has pressed a layer without moving it. */
  onClick(id: string): void
}

/**
 * Selects, moves and changes the layers on a stage, which gets the handlers. Its elements say with
 * `data-layer` which layer they stand for, and with `data-grip` what of it they change.
 */
export function useStageDrag({ layers, reachable, size, selected, ...events }: StageDragProps) {
  const { shown, latest, show } = useDragged<StageDrag>()

  function changed({ ids, grip, natural, ...drag }: StageDrag) {
    if (!grip) return moveLayers(layers, withTheirPapers(layers, ids), drag, size)
    return layers.map((layer) =>
      ids.includes(layer.id) ? dragGrip(layer, grip, drag, size, natural) : layer,
    )
  }

  function onPointerDown(event: PointerEvent<HTMLElement>) {
    if (event.button !== 0) return
    const { currentTarget, clientX, clientY, shiftKey } = event
    const pressed = (event.target as Element).closest<HTMLElement>('[data-layer]')
    const id = pressed?.dataset.layer
    const grip = (pressed?.dataset.grip as Grip | undefined) ?? null
    if (id && shiftKey && !grip) {
      return events.onSelect(
        selected.includes(id) ? selected.filter((one) => one !== id) : [...selected, id],
      )
    }
    const ids = id ? (selected.includes(id) && !grip ? selected : [id]) : []
    if (id) events.onSelect(ids)
    const image = pressed?.closest('[data-slot=stage-layer]')?.querySelector('img')
    const { left, top } = currentTarget.getBoundingClientRect()
    ;(pressed ?? currentTarget).setPointerCapture(event.pointerId)
    show({
      pressed: id,
      ids,
      grip,
      kept: shiftKey ? selected : [],
      isMoving: false,
      natural: { width: image?.naturalWidth ?? 0, height: image?.naturalHeight ?? 0 },
      start: { x: clientX - left, y: clientY - top },
      dx: 0,
      dy: 0,
    })
  }

  function onPointerMove({ currentTarget, clientX, clientY }: PointerEvent<HTMLElement>) {
    const drag = latest.current
    if (!drag) return
    const { left, top } = currentTarget.getBoundingClientRect()
    const dx = clientX - left - drag.start.x
    const dy = clientY - top - drag.start.y
    show({ ...drag, dx, dy, isMoving: drag.isMoving || Math.hypot(dx, dy) > CLICK_PX })
  }

  function onLostPointerCapture() {
    const drag = latest.current
    if (!drag) return
    show(null)
    const { pressed } = drag
    if (!pressed) {
      const within = drag.isMoving ? layersIn(frameOf(drag), reachable, size) : []
      events.onSelect([...new Set([...drag.kept, ...within])])
    } else if (drag.isMoving) events.onChange(changed(drag))
    else if (!drag.grip) {
      events.onSelect([pressed])
      events.onClick(pressed)
    }
  }

  const isMoving = shown?.isMoving === true
  return {
    handlers: { onPointerDown, onPointerMove, onLostPointerCapture },
    /** As they would be if the user let go now. */
    layers: isMoving && shown.ids.length > 0 ? changed(shown) : layers,
    /** What the user draws around layers, in pixels. */
    frame: isMoving && shown.ids.length === 0 ? frameOf(shown) : null,
  }
}

const frameOf = ({ start, dx, dy }: StageDrag) => ({
  left: Math.min(start.x, start.x + dx),
  top: Math.min(start.y, start.y + dy),
  width: Math.abs(dx),
  height: Math.abs(dy),
})

/** Those whose middle lies in the frame. */
function layersIn(frame: ReturnType<typeof frameOf>, layers: FreeformLayer[], size: Size) {
  const isIn = (place: number, from: number, length: number) =>
    place >= from && place <= from + length
  return layers
    .filter(
      ({ x, y }) =>
        isIn(x * size.width, frame.left, frame.width) &&
        isIn(y * size.height, frame.top, frame.height),
    )
    .map(({ id }) => id)
}
