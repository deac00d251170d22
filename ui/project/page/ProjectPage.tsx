/*
 * Decides what stands in the place of a project's tools. The route state picks between the tool,
 * the choice between two versions, the search for the folder and the opening status; the first two
 * get the open project through a context. An active project then shows its tool, unless the tool's
 * draft can not be read, and a retired tool is wrapped in its gate.
 */
import { Outlet, useParams, useRouter } from '@tanstack/react-router'
import { useEffect, useMemo } from 'react'
import { OpenProjectContext } from '../activeProject'
import { useAreas } from '../area'
import { isLegacyTool } from '../legacyTools'
import { ProjectsContext } from '../projectsMachine'
import { useUnreadableDraft } from '../work'
import { ContestedProject } from './ContestedProject'
import { LegacyToolGate } from './LegacyToolGate'
import { MissingFolder } from './MissingFolder'
import { ProjectOpenStatus } from './ProjectOpenStatus'
import { UnreadableWork } from './UnreadableWork'
import { useCurrentTool } from './useCurrentTool'
import { useLeaveConfirm } from './useLeaveConfirm'
import { useProjectRouteState } from './useProjectRouteState'

/** Around every tool of a project. */
export function ProjectPage() {
  // Not tied to one route, so the type of the parameter has to be asserted.
  const { projectId } = useParams({ strict: false }) as { projectId: string }
  // Stays above the keyed component, so going from p1 to p2 does not run its cleanup.
  useLeavingElsewhere()
  return <Project key={projectId} projectId={projectId} />
}

/** Built anew for another project. */
function Project({ projectId }: { projectId: string }) {
  const { state, name, dir, lastDir, hasFailed, retry, openAgain } = useProjectRouteState(projectId)
  // Keeps the same object while id and folder stay the same, so readers of the context do not
  // render again for nothing.
  const project = useMemo(() => (dir === null ? null : { id: projectId, dir }), [projectId, dir])
  const leaving = useLeaveConfirm(projectId)
  return (
    <>
      {state === 'active' || state === 'contested' ? (
        <OpenProjectContext value={project}>
          {state === 'active' ? (
            <Tool projectId={projectId} />
          ) : (
            <ContestedProject name={name} onOpenAgain={openAgain} />
          )}
        </OpenProjectContext>
      ) : state === 'folderMissing' ? (
        <MissingFolder
          projectId={projectId}
          name={name}
          lastDir={lastDir}
          onRetry={retry}
          onBack={leaving.ask}
        />
      ) : (
        <ProjectOpenStatus
          state={state}
          name={name}
          hasFailed={hasFailed}
          onRetry={retry}
          onBack={leaving.ask}
        />
      )}
      {leaving.dialog}
    </>
  )
}

function Tool({ projectId }: { projectId: string }) {
  const tool = useCurrentTool()
  // Null without a tool, or when its area keeps no work; no draft can then hold up the tool.
  const work = useAreas().find(({ tools }) => tools.some(({ id }) => id === tool?.id))?.work ?? null
  const draft = useUnreadableDraft(work)
  // Comes before the check for retired tools, so an unreadable draft is dealt with ahead of the
  // gate.
  if (tool && work && draft) return <UnreadableWork tool={tool} work={work} draft={draft} />
  if (!tool || !isLegacyTool(tool.id)) return <Outlet />
  return (
    <LegacyToolGate tool={tool} projectId={projectId}>
      <Outlet />
    </LegacyToolGate>
  )
}

/** React may take the page away and bring it back at any time; only another address leaves the project. */
function useLeavingElsewhere() {
  const projects = ProjectsContext.useActorRef()
  const router = useRouter()
  useEffect(() => {
    projects.send({ type: 'ENTER_PROJECT' })
    return () => {
      // Read during the cleanup, when the router may have moved on: at /projects no match has a
      // projectId, at another project one does.
      const isElsewhere = !router.state.matches.some(({ params }) => 'projectId' in params)
      if (isElsewhere) projects.send({ type: 'LEAVE_PROJECT' })
    }
  }, [projects, router])
}
