import { type ContextFrom, createActor, type SnapshotFrom, type StateValueFrom } from 'xstate'
import { appMachine } from '../app/appMachine'

/** The application as it is in this state; without one, signed in. */
export function appSnapshot(
  context: Partial<ContextFrom<typeof appMachine>>,
  value: StateValueFrom<typeof appMachine> = 'ready',
): SnapshotFrom<typeof appMachine> {
  const initial = createActor(appMachine).getSnapshot().context
  return appMachine.resolveState({ value, context: { ...initial, ...context } })
}
