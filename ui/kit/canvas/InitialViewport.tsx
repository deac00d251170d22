import { type InternalNode, useNodesStore, useViewportStore } from '@xyflow/react'
import { useLayoutEffect, useRef } from 'react'
import type { Scene } from './sceneView'
import { useShowScene } from './useShowScene'

const isMeasured = (node?: InternalNode) => (node?.measured.width ?? 0) > 0

/** Brings a scene into view once, as soon as its steps are measured; then the user moves the view. */
export function InitialViewport({ scene }: { scene: Scene }) {
  const showScene = useShowScene()
  const ready = useNodesStore(
    ({ nodesInitialized, nodeLookup }) =>
      nodesInitialized && scene.flat().some((id) => isMeasured(nodeLookup.get(id))),
  )
  const paneHasSize = useViewportStore(({ width }) => width > 0)
  const placed = useRef(false)

  useLayoutEffect(() => {
    if (placed.current || !ready || !paneHasSize) return
    placed.current = true
    showScene(scene, 0)
  })
  return null
}
