/*
 * Runs one open project: `loading` finds its folder and starts the work of its areas, `ready`
 * keeps that work going, and `error` waits for the parent to stop the machine. What `loading`
 * yields fills the context, from which `ready` hands the running work to its callback actor. That
 * actor's `WORK_DONE` goes straight on to the parent.
 */
import { assign, fromCallback, fromPromise, sendParent, setup } from 'xstate'
import { invokeGetProjectDir } from '../client/ipcClient'
import { reportActorError } from '../client/logging'
import { migrateStoredProjectPaths, openAnew } from './storedProjectPaths'
import { keepWorking, type ProjectAtWork, type ProjectWork, startWork, stopWork } from './work'

export interface OpenedProject {
  projectId: string
  projectName: string
}

interface ProjectInput extends OpenedProject {
  works: readonly ProjectWork[]
}

interface ProjectContext extends ProjectInput {
  /** These two are null until the project is ready. */
  projectDir: string | null
  atWork: ProjectAtWork | null
  /** Why it could not be opened. */
  failure: unknown
}

async function fetchProjectDir(projectId: string): Promise<string> {
  const projectDir = await invokeGetProjectDir(projectId)
  // `openAnew` reloads the page and never settles, so no work starts with the old paths: the
  // machine stays in `loading` until the page is gone.
  return (await migrateStoredProjectPaths(projectDir)) ? openAnew(projectId) : projectDir
}

async function openProject({ input, signal }: { input: ProjectInput; signal: AbortSignal }) {
  const dir = await fetchProjectDir(input.projectId)
  signal.throwIfAborted() // the user has left again
  const atWork = await startWork(input.works, { id: input.projectId, dir })
  // The abort may also come while `startWork` is under way. Nobody takes the result of a stopped
  // actor, so the work that has begun must be stopped here.
  if (signal.aborted) stopWork(atWork)
  return atWork
}

/** The open project, from its opening until its parent stops it. It tells the parent of each rest. */
export const projectMachine = setup({
  types: {
    context: {} as ProjectContext,
    input: {} as ProjectInput,
    events: {} as { type: 'WORK_DONE' },
  },
  actors: {
    openProject: fromPromise(openProject),
    keepWorking: fromCallback<{ type: 'WORK_DONE' }, ProjectAtWork | null>(({ input, sendBack }) =>
      input ? keepWorking(input, () => sendBack({ type: 'WORK_DONE' })) : undefined,
    ),
  },
}).createMachine({
  id: 'project',
  context: ({ input }) => ({ ...input, projectDir: null, atWork: null, failure: null }),
  initial: 'loading',
  states: {
    loading: {
      invoke: {
        src: 'openProject',
        input: ({ context }) => context,
        onDone: {
          target: 'ready',
          actions: assign(({ event: { output } }) => ({
            projectDir: output.project.dir,
            atWork: output,
          })),
        },
        onError: {
          target: 'error',
          actions: [
            reportActorError('project_init_failed'),
            assign({ failure: ({ event }) => event.error }),
          ],
        },
      },
    },
    ready: {
      invoke: {
        src: 'keepWorking',
        // The transition to `ready` assigns `atWork` before this is read, so the work is there by
        // now.
        input: ({ context }) => context.atWork,
        onError: { target: 'error', actions: reportActorError('project_work_failed') },
      },
      on: { WORK_DONE: { actions: sendParent({ type: 'WORK_DONE' }) } },
    },
    error: {},
  },
})
