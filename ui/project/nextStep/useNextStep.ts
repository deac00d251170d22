import { useNavigate } from '@tanstack/react-router'
import { POOL_KEYS, type PoolKey } from '../../../common/videos'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import { useOpenProject } from '../activeProject'
import { useProjectTools } from '../area'

/** A tool that goes on with the files of another one. */
export type NextStepTarget =
  // The user chooses one of these pools.
  | { target: 'video-workflow'; pools: PoolKey[] }
  | { target: 'scene-workflow' | 'title-workflow' | 'tiktok-workflow'; pools?: undefined }

type ToolId = NextStepTarget['target']

/** Hands files to another tool of the open project, and takes the user there. */
export function useNextStep() {
  const navigate = useNavigate()
  const hasRoute = useHasRoute()
  const tools = useProjectTools()
  const project = useOpenProject()
  const findTool = (target: ToolId) => tools.find(({ id }) => id === target)

  const open = (target: ToolId) => {
    const tool = findTool(target)
    if (tool) navigate({ to: tool.routeTo, params: { projectId: project.id } })
  }
  return {
    findTool,

    isOffered({ target }: NextStepTarget) {
      const tool = findTool(target)
      return Boolean(tool?.receive) && hasRoute(tool?.routeTo ?? '')
    },

    send(target: ToolId, paths: string[], pool?: PoolKey) {
      if (paths.length === 0) return
      findTool(target)?.receive?.(project, paths, pool && { pool })
      open(target)
    },

    /** Adds what the pools don't have yet. */
    sendToPools(files: Partial<Record<PoolKey, string[]>>) {
      const receive = findTool('video-workflow')?.receive
      for (const pool of POOL_KEYS) receive?.(project, files[pool] ?? [], { pool, onlyNew: true })
      open('video-workflow')
    },
  }
}
