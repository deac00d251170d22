import { Outlet, useParams, useRouter } from '@tanstack/react-router'
import { useEffect } from 'react'
import { AppMachineContext } from '../../app/appMachine'
import { isLegacyTool } from '../legacyTools'
import { BatchLeaveGuard } from './BatchLeaveGuard'
import { LegacyToolGate } from './LegacyToolGate'
import { ProjectOpenStatus } from './ProjectOpenStatus'
import { useCurrentTool } from './useCurrentTool'
import { useLeaveConfirm } from './useLeaveConfirm'
import { useProjectRouteState } from './useProjectRouteState'

/** Around every tool of a project. */
export function ProjectPage() {
  const { projectId } = useParams({ strict: false }) as { projectId: string }
  useClosingElsewhere()
  return <Project key={projectId} projectId={projectId} />
}

/** Built anew for another project, with all that goes on in it while the user changes tools. */
function Project({ projectId }: { projectId: string }) {
  const { state, name, hasFailed, retry } = useProjectRouteState(projectId)
  const leaving = useLeaveConfirm(projectId)
  return (
    <>
      {state === 'active' ? (
        <Tool projectId={projectId} />
      ) : (
        <ProjectOpenStatus {...{ state, name, hasFailed }} onRetry={retry} onBack={leaving.ask} />
      )}
      {leaving.dialog}
      <BatchLeaveGuard projectId={projectId} />
    </>
  )
}

function Tool({ projectId }: { projectId: string }) {
  const tool = useCurrentTool()
  if (!tool || !isLegacyTool(tool.id)) return <Outlet />
  return (
    <LegacyToolGate tool={tool} projectId={projectId}>
      <Outlet />
    </LegacyToolGate>
  )
}

/** React may take the page away and bring it back at any time; only another address closes the project. */
function useClosingElsewhere() {
  const app = AppMachineContext.useActorRef()
  const router = useRouter()
  useEffect(
    () => () => {
      const isElsewhere = !router.state.matches.some(({ params }) => 'projectId' in params)
      if (isElsewhere) app.send({ type: 'CLOSE_PROJECT' })
    },
    [app, router],
  )
}
