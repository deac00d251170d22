import { useBlocker } from '@tanstack/react-router'
import { mayEndWork } from './mayEndWork'
import { ProjectsContext } from './projectsMachine'

/** The way into another project ends the work of the open one. All other pages leave it running. */
export function OtherProjectGuard() {
  const projects = ProjectsContext.useActorRef()
  useBlocker({
    async shouldBlockFn({ next }) {
      const wanted = /^\/projects\/([^/]+)/.exec(next.pathname)?.[1]
      const { activeProjectId } = projects.getSnapshot().context
      if (!wanted || decodeURIComponent(wanted) === activeProjectId) return false
      return !(await mayEndWork('otherProject'))
    },
    enableBeforeUnload: false,
  })
  return null
}
