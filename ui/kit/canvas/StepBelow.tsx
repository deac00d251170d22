/*
 * Renders nothing, but derives a position and a room from the canvas stores and writes them back
 * to the two nodes. Layout effects do so before the browser paints, and run again when a derived
 * value changes.
 */
import { useAtom } from '@xstate/store-react'
import { useNodesStore, useReactFlow, useViewportStore } from '@xyflow/react'
import { useLayoutEffect } from 'react'
import { roomAbove } from './canvasView'
import { type Above, placeBelow, withRoom } from './placeSteps'
import { zoomLock } from './zoomLock'

/** Keeps a step below another one, however high that is, and has that one make room for it. */
export function StepBelow({ id, above }: { id: string; above: Above }) {
  const { updateNode } = useReactFlow()
  const y = useNodesStore(({ nodeLookup }) => placeBelow(above, nodeLookup))
  // Undefined until the step has been measured.
  const height = useNodesStore(({ nodeLookup }) => nodeLookup.get(id)?.measured.height)
  const lockedZoom = useAtom(zoomLock)
  const room = useViewportStore((pane) => roomAbove({ gap: above.gap, height }, pane, lockedZoom))
  useLayoutEffect(() => {
    // Just y is replaced; x stays as it was.
    updateNode(id, ({ position }) => ({ position: { ...position, y } }))
  }, [updateNode, id, y])
  useLayoutEffect(() => {
    updateNode(above.id, (step) => withRoom(step, room))
  }, [updateNode, above.id, room])
  return null
}
