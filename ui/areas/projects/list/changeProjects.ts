import { type ActorRefFrom, type EventFrom, type SnapshotFrom, waitFor } from 'xstate'
import type { projectsMachine } from '../../../project/projectsMachine'

type ProjectChange = Extract<
  EventFrom<typeof projectsMachine>,
  { type: 'CREATE_PROJECT' | 'TAKE_UP_PROJECT' | 'RENAME_PROJECT' | 'DELETE_PROJECT' }
>

const isAtRest = (state: SnapshotFrom<typeof projectsMachine>) => state.matches({ list: 'known' })

/**
 * Has the application change its projects, and load their list again. Answers the id of the project
 * that is open then, which is the one just created or taken up; rejects with what the host refused.
 */
export async function changeProjects(
  projects: ActorRefFrom<typeof projectsMachine>,
  change: ProjectChange,
): Promise<string | null> {
  await waitFor(projects, isAtRest)
  const refusals: unknown[] = []
  const listening = projects.on('projectActionFailed', ({ error }) => refusals.push(error))
  projects.send(change)
  const { context } = await waitFor(projects, isAtRest)
  listening.unsubscribe()
  if (refusals.length > 0) throw refusals[0]
  return context.activeProjectId
}
