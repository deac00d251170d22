import { type ActorRefFrom, type EventFrom, type SnapshotFrom, waitFor } from 'xstate'
import type { appMachine } from '../../../app/appMachine'

type ProjectChange = Extract<
  EventFrom<typeof appMachine>,
  { type: 'CREATE_PROJECT' | 'RENAME_PROJECT' | 'DELETE_PROJECT' }
>

const isAtRest = (state: SnapshotFrom<typeof appMachine>) =>
  state.matches({ ready: 'projectList' }) || state.matches({ ready: 'projectActive' })

/**
 * Has the application change its projects, and load their list again. Answers the id of the project
 * that is open then, which is the one just created; rejects with what the host refused.
 */
export async function changeProjects(
  app: ActorRefFrom<typeof appMachine>,
  change: ProjectChange,
): Promise<string | null> {
  await waitFor(app, isAtRest)
  app.send({ type: 'CLOSE_PROJECT' }) // projects only change while none is open
  const refusals: unknown[] = []
  const listening = app.on('projectActionFailed', ({ error }) => refusals.push(error))
  app.send(change)
  const { context } = await waitFor(app, isAtRest)
  listening.unsubscribe()
  if (refusals.length > 0) throw refusals[0]
  return context.activeProjectId
}
