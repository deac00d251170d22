import { useReactFlow, useReactFlowStoreApi } from '@xyflow/react'
import { prefersLessMotion } from '../prefersLessMotion'
import { type Scene, sceneView } from './sceneView'
import { zoomLock } from './zoomLock'

const MOVE_MS = 400

/** Moves the view to a scene. */
export function useShowScene() {
  const { getNodes, getNodesBounds, setViewport } = useReactFlow()
  const { viewportStore } = useReactFlowStoreApi()
  return (scene: Scene, duration = prefersLessMotion() ? 0 : MOVE_MS) => {
    const measured = getNodes().filter((node) => (node.measured?.width ?? 0) > 0)
    const bounds = scene.map((ids) => getNodesBounds(measured.filter(({ id }) => ids.includes(id))))
    setViewport(sceneView(bounds, viewportStore.getState(), zoomLock.get()), { duration })
  }
}
