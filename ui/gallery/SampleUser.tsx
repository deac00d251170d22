/*
 * Puts its children into the contexts of a signed-in application: the areas, the user with a
 * signOut that does nothing, and a projects machine that starts from a prepared snapshot. The
 * snapshot holds the given projects as already listed, so the machine need not pass through
 * loading them first.
 */
import { type ReactNode, useState } from 'react'
import { createActor } from 'xstate'
import type { ProjectMeta } from '../../common/projects'
import { AREAS, PROJECT_WORKS } from '../app/areas'
import type { SessionUser } from '../online/account'
import { SignedInContext } from '../online/signedIn'
import { AreasContext } from '../project/area'
import { LeaveGuard } from '../project/LeaveGuard'
import { ProjectsContext, projectsMachine } from '../project/projectsMachine'

/** The projects as they are once their list is there, and none is open. */
function projectsSnapshot(projectList: ProjectMeta[]) {
  // This actor is never started; it merely lends its initial context, so that fields other than
  // projectList keep the machine's own starting values.
  const { context } = createActor(projectsMachine, {
    input: { works: PROJECT_WORKS },
  }).getSnapshot()
  return projectsMachine.resolveState({
    value: { list: 'known', open: 'none' },
    context: { ...context, projectList },
  })
}

interface SampleUserProps {
  user?: SessionUser | null
  projects?: ProjectMeta[]
  children: ReactNode
}

/** All that the application knows of a signed-in user. */
export function SampleUser({ user = null, projects = [], children }: SampleUserProps) {
  // Taken from the first render's projects; a different list later needs a new mount.
  const [snapshot] = useState(() => projectsSnapshot(projects))
  return (
    <AreasContext value={AREAS}>
      <SignedInContext value={{ user, signOut() {} }}>
        <ProjectsContext.Provider options={{ snapshot, input: { works: PROJECT_WORKS } }}>
          {children}
          <LeaveGuard />
        </ProjectsContext.Provider>
      </SignedInContext>
    </AreasContext>
  )
}
