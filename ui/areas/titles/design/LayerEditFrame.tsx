import type { PointerEvent } from 'react'
import { FREEFORM_CANVAS } from '../../../../common/titles/freeformConfig'
import { cn } from '../../../kit/cn'
import type { Corner, Edge } from './layerShape'

type OnPointer = (event: PointerEvent) => void

/** What a stage does when a layer is dragged. Where a layer can't be changed in a way, that is missing. */
export interface LayerEditHandles {
  selected: boolean
  /** Several layers are selected, which can only be moved. */
  multi: boolean
  handleMoveDown: OnPointer
  handleResizeDown: OnPointer
  handleHeightDown?: OnPointer
  handleCropDown?: (event: PointerEvent, edge: Edge) => void
  handleScaleDown?: (event: PointerEvent, corner: Corner) => void
  /** These follow and end each of the drags. */
  handleMove: OnPointer
  handleUp: OnPointer
}

interface LayerEditFrameProps extends LayerEditHandles {
  /** The width of the stage in pixels. */
  width: number
}

const EDGES: Record<Edge, string> = {
  left: '-left-2.5 top-1/2 h-7 w-3 -translate-y-1/2 cursor-ew-resize',
  right: '-right-2.5 top-1/2 h-7 w-3 -translate-y-1/2 cursor-ew-resize',
  top: '-top-2.5 left-1/2 h-3 w-7 -translate-x-1/2 cursor-ns-resize',
  bottom: '-bottom-2.5 left-1/2 h-3 w-7 -translate-x-1/2 cursor-ns-resize',
}

const CORNERS: Record<Corner, string> = {
  'top-left': '-top-2.5 -left-2.5 cursor-nwse-resize',
  'top-right': '-top-2.5 -right-2.5 cursor-nesw-resize',
  'bottom-left': '-bottom-2.5 -left-2.5 cursor-nesw-resize',
  'bottom-right': '-right-2.5 -bottom-2.5 cursor-nwse-resize',
}

/** Lies over a layer as a child of its `FreeformLayerView`, and has the handles that change it. */
export function LayerEditFrame(props: LayerEditFrameProps) {
  const { width, selected, multi, handleCropDown, handleScaleDown, handleHeightDown } = props
  const drag = {
    onPointerMove: props.handleMove,
    onPointerUp: props.handleUp,
    onPointerCancel: props.handleUp,
  }
  const edge = (name: Edge, handleDown: OnPointer) => (
    <div
      key={name}
      data-slot="layer-handle"
      data-handle={name}
      className={cn(
        'absolute touch-none rounded-sm border-2 border-white bg-amber-500',
        EDGES[name],
      )}
      onPointerDown={handleDown}
      {...drag}
    />
  )
  return (
    // A layer is drawn in the size of the design and then scaled; handles keep theirs.
    <div className="absolute inset-0" style={{ zoom: FREEFORM_CANVAS.width / width }}>
      <div
        data-slot="layer-frame"
        className={cn(
          'absolute -inset-1 cursor-move touch-none rounded-sm border border-transparent border-dashed',
          selected && 'border-2 border-amber-500',
        )}
        onPointerDown={props.handleMoveDown}
        {...drag}
      />
      {selected && !multi && (
        <>
          {handleHeightDown && edge('bottom', handleHeightDown)}
          {handleCropDown
            ? (Object.keys(EDGES) as Edge[]).map((name) =>
                edge(name, (event) => handleCropDown(event, name)),
              )
            : edge('right', props.handleResizeDown)}
          {handleScaleDown &&
            (Object.keys(CORNERS) as Corner[]).map((name) => (
              <div
                key={name}
                data-slot="layer-handle"
                data-handle={name}
                className={cn(
                  'absolute size-3.5 touch-none rounded-[3px] border-2 border-amber-500 bg-white',
                  CORNERS[name],
                )}
                onPointerDown={(event) => handleScaleDown(event, name)}
                {...drag}
              />
            ))}
        </>
      )}
    </div>
  )
}
