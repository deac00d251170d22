import { DESIGN_CANVAS } from '../../../../common/editor'
import type { FreeformLayer } from '../../../../common/titles/freeformConfig'
import { cn } from '../../../kit/cn'
import { type Grip, gripsOf } from './layerShape'

interface LayerFrameProps {
  layer: FreeformLayer
  /** The width of the stage in pixels. */
  width: number
}

// A layer is drawn in the size of the design and then scaled; frames keep the width of their lines.
const inPixels = (width: number) => ({ zoom: DESIGN_CANVAS.width / width })

/** By this a layer is taken: a child of its `FreeformLayerView`. */
export const LayerBody = ({ layer, width }: LayerFrameProps) => (
  <div
    data-layer={layer.id}
    className="absolute -inset-1 cursor-move touch-none rounded-sm border border-transparent border-dashed hover:border-amber-500"
    style={inPixels(width)}
  />
)

const PLACES: Record<Grip, string> = {
  left: '-left-2.5 top-1/2 h-7 w-3 -translate-y-1/2 cursor-ew-resize',
  right: '-right-2.5 top-1/2 h-7 w-3 -translate-y-1/2 cursor-ew-resize',
  top: '-top-2.5 left-1/2 h-3 w-7 -translate-x-1/2 cursor-ns-resize',
  bottom: '-bottom-2.5 left-1/2 h-3 w-7 -translate-x-1/2 cursor-ns-resize',
  'top-left': '-top-2.5 -left-2.5 cursor-nwse-resize',
  'top-right': '-top-2.5 -right-2.5 cursor-nesw-resize',
  'bottom-left': '-bottom-2.5 -left-2.5 cursor-nesw-resize',
  'bottom-right': '-right-2.5 -bottom-2.5 cursor-nwse-resize',
}

const EDGE = 'border-white bg-amber-500'
/** Beside corners, a small layer has no room for them. */
const EDGE_BESIDE_CORNERS = `${EDGE} [@container_(width<48px)]:hidden [@container_(height<48px)]:hidden`
const CORNER = 'size-3.5 border-amber-500 bg-white'

/** Shows that a layer is selected, and what it can be changed by: as many as `isOnly` one has. */
export const LayerEditFrame = ({ layer, width, isOnly }: LayerFrameProps & { isOnly: boolean }) => (
  <div
    className="pointer-events-none absolute inset-0 [container-type:size]"
    style={inPixels(width)}
  >
    <div
      data-slot="layer-frame"
      className="absolute -inset-1 rounded-sm border-2 border-amber-500 border-dashed"
    />
    {isOnly &&
      gripsOf(layer).map((grip) => (
        <div
          key={grip}
          data-layer={layer.id}
          data-grip={grip}
          className={cn(
            'pointer-events-auto absolute touch-none rounded-sm border-2',
            grip.includes('-') ? CORNER : layer.kind === 'image' ? EDGE_BESIDE_CORNERS : EDGE,
            PLACES[grip],
          )}
        />
      ))}
  </div>
)
