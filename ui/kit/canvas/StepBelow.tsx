import { useNodesStore, useReactFlow } from '@xyflow/react'
import { useLayoutEffect } from 'react'
import { type Above, placeBelow } from './placeSteps'

/** Keeps a step below another one, however high that is. */
export function StepBelow({ id, above }: { id: string; above: Above }) {
  const { updateNode } = useReactFlow()
  const y = useNodesStore(({ nodeLookup }) => placeBelow(above, nodeLookup))
  useLayoutEffect(() => {
    updateNode(id, ({ position }) => ({ position: { ...position, y } }))
  }, [updateNode, id, y])
  return null
}
