import { Handle, type Position, useEdgesStore, useNodeId } from '@xyflow/react'
import type { CSSProperties } from 'react'
import { STEP_COLOR } from './workflowEdge'

type Side = `${Position}`

export const handleStyle = (color: string, extra?: CSSProperties): CSSProperties => ({
  background: color,
  width: 9,
  height: 9,
  border: 'none',
  ...extra,
})

interface ColoredSourceHandleProps {
  position: Side
  /** The colour of the arrow that starts here, while it is active. */
  stroke?: string
}

/** Where an arrow starts: it takes the arrow's colour, also while that is faded. */
export function ColoredSourceHandle({ position, stroke = STEP_COLOR }: ColoredSourceHandleProps) {
  const id = useNodeId()
  const color = useEdgesStore(({ edges }) => {
    const strokes = edges.filter((edge) => edge.source === id).map((edge) => edge.style?.stroke)
    return strokes.includes(stroke) ? stroke : (strokes[0] ?? stroke)
  })
  return <Handle type="source" position={position as Position} style={handleStyle(color)} />
}

/** Where an arrow ends. It isn't seen: the arrow's head shows the place. */
export const TargetHandle = ({ position }: { position: Side }) => (
  <Handle
    type="target"
    position={position as Position}
    style={handleStyle('transparent', { opacity: 0 })}
  />
)
