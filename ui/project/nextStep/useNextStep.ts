import { useNavigate } from '@tanstack/react-router'
import { POOL_KEYS, type PoolKey } from '../../../common/videos'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import { useOpenProject } from '../activeProject'
import { useAreas } from '../area'
import type { EarlierFiles, GiverId, MadeFiles, ProjectTool, Receiver } from '../tools'

/** A tool that goes on with the files of another one. */
export interface NextStepTarget
  extends Pick<ProjectTool, 'id' | 'icon' | 'nameKey' | 'menuNameKey'> {
  descriptionKey: Receiver['descriptionKey']
  /** The user chooses one of these; without them there is only one place in the tool. */
  pools?: readonly PoolKey[]
}

/** Without a pool, files sent to the video workflow would get lost. */
type PoolFor<Id extends string> = Id extends 'video-workflow' ? [PoolKey] : [PoolKey?]

/** Hands files to another tool of the open project, and takes the user there. */
export function useNextStep() {
  const navigate = useNavigate()
  const hasRoute = useHasRoute()
  const tools = useAreas().flatMap((area) => area.tools)
  const project = useOpenProject()

  function hand(toolId: string, give: (receiver: Receiver) => void) {
    const tool = tools.find(({ id }) => id === toolId)
    if (!tool) return
    if (tool.receive) give(tool.receive)
    navigate({ to: tool.routeTo, params: { projectId: project.id } })
  }
  return {
    /** The tools that go on with what this one makes. */
    targetsOf: (toolId: GiverId, files: MadeFiles): NextStepTarget[] =>
      tools.flatMap(({ id, icon, nameKey, menuNameKey, routeTo, receive }) => {
        if (!receive?.from.includes(toolId) || !receive.takes.includes(files)) return []
        if (!hasRoute(routeTo)) return []
        const { descriptionKey, pools } = receive
        return [{ id, icon, nameKey, menuNameKey, descriptionKey, pools: pools?.[files] }]
      }),

    send<Id extends string>(toolId: Id, paths: string[], ...[pool]: PoolFor<Id>) {
      if (paths.length === 0) return
      hand(toolId, (receiver) => receiver.add(project, paths, pool && { pool }))
    },

    /** Adds what the pools don't have yet, each file in the place of its earlier versions. */
    sendToPools(files: Partial<Record<PoolKey, string[]>>, earlierFiles: EarlierFiles = {}) {
      hand('video-workflow', (receiver) => {
        for (const pool of POOL_KEYS) {
          receiver.add(project, files[pool] ?? [], { pool, earlierFiles })
        }
      })
    },
  }
}
