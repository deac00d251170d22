/*
 * Gives components a function that moves the canvas to a scene, which is lists of node ids: their
 * measured bounds, the state of the pane and the locked zoom go through `sceneView`, and the
 * result becomes the viewport.
 */
import { useReactFlow, useReactFlowStoreApi } from '@xyflow/react'
import { prefersLessMotion } from '../prefersLessMotion'
import { type Scene, sceneView } from './sceneView'
import { zoomLock } from './zoomLock'

const MOVE_MS = 400

/** Moves the view to a scene. */
export function useShowScene() {
  const { getNodesBounds, setViewport } = useReactFlow()
  const { nodesStore, viewportStore } = useReactFlowStoreApi()
  return (scene: Scene, duration = prefersLessMotion() ? 0 : MOVE_MS) => {
    const { nodeLookup } = nodesStore.getState()
    const isMeasured = (id: string) => (nodeLookup.get(id)?.measured.width ?? 0) > 0
    // A node without a measured width can't be placed in the view yet, so it is left out, and so
    // is a list that this empties. With no list left, the canvas stays where it is.
    const shown = scene.map((ids) => ids.filter(isMeasured)).filter(({ length }) => length > 0)
    if (shown.length === 0) return
    const bounds = shown.map((ids) => getNodesBounds(ids))
    setViewport(sceneView(bounds, viewportStore.getState(), zoomLock.get()), { duration })
  }
}
