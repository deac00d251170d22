import { useNavigate } from '@tanstack/react-router'
import { POOL_KEYS, type PoolKey } from '../../../common/pools'
import { useActiveProject } from '../activeProject'
import { PROJECT_TOOLS } from '../tools'
import { useHasRoute } from '../../kit/layout/useHasRoute'

/** A tool that goes on with the files of another one. */
export type NextStepTarget =
  // The user chooses one of these pools.
  | { target: 'video-workflow'; pools: PoolKey[] }
  | { target: 'scene-workflow' | 'title-workflow' | 'tiktok-workflow'; pools?: undefined }

type ToolId = NextStepTarget['target']
type Receive = (paths: string[], pool?: PoolKey) => void

export const findTool = (target: ToolId) => PROJECT_TOOLS.find(({ id }) => id === target)

/** Hands files to another tool of the open project, and takes the user there. */
export function useNextStep() {
  const navigate = useNavigate()
  const hasRoute = useHasRoute()
  const project = useActiveProject()
  const mediaPool = project?.mediaPoolRef

  /** A tool is offered once it stands here and has its route. */
  const receivers: Partial<Record<ToolId, Receive>> = {
    'video-workflow': (paths, key) => key && mediaPool?.send({ type: 'ADD_TO_POOL', key, paths }),
  }

  const open = (target: ToolId) => {
    const tool = findTool(target)
    if (tool && project) navigate({ to: tool.routeTo, params: { projectId: project.id } })
  }
  return {
    isOffered: ({ target }: NextStepTarget) =>
      target in receivers && hasRoute(findTool(target)?.routeTo ?? ''),

    send(target: ToolId, paths: string[], pool?: PoolKey) {
      if (paths.length === 0) return
      receivers[target]?.(paths, pool)
      open(target)
    },

    /** Adds what the pools don't have yet. */
    sendToPools(files: Partial<Record<PoolKey, string[]>>) {
      if (!mediaPool) return
      const { pools } = mediaPool.getSnapshot().context
      for (const key of POOL_KEYS) {
        const known = new Set(pools[key].map(({ originalPath }) => originalPath))
        const paths = (files[key] ?? []).filter((path) => !known.has(path))
        if (paths.length > 0) mediaPool.send({ type: 'ADD_TO_POOL', key, paths })
      }
      open('video-workflow')
    },
  }
}
