import { assign, fromPromise, setup } from 'xstate'
import { invokeGetProjectDir } from './client/ipcClient'
import { reportActorError } from './client/logging'
import { migrateStoredProjectPaths } from './storedProjectPaths'

export interface OpenedProject {
  projectId: string
  projectName: string
}

interface ProjectContext extends OpenedProject {
  /** Null until the project is ready. */
  projectDir: string | null
}

async function fetchProjectDir(projectId: string): Promise<string> {
  const projectDir = await invokeGetProjectDir(projectId)
  if (await migrateStoredProjectPaths(projectDir)) {
    const route = `/projects/${projectId}`
    // The list leads on only when the project is ready, and the new page knows nothing of that.
    if (!location.pathname.startsWith(route)) history.pushState(null, '', route)
    location.reload()
    await new Promise(() => {}) // nobody may work with the old paths until the page is gone
  }
  return projectDir
}

/** The open project, from its opening until its parent stops it. */
export const projectMachine = setup({
  types: { context: {} as ProjectContext, input: {} as OpenedProject },
  actors: {
    fetchProjectDir: fromPromise(({ input }: { input: { projectId: string } }) =>
      fetchProjectDir(input.projectId),
    ),
  },
}).createMachine({
  id: 'project',
  context: ({ input }) => ({ ...input, projectDir: null }),
  initial: 'loading',
  states: {
    loading: {
      invoke: {
        src: 'fetchProjectDir',
        input: ({ context }) => ({ projectId: context.projectId }),
        onDone: { target: 'ready', actions: assign({ projectDir: ({ event }) => event.output }) },
        onError: { target: 'error', actions: reportActorError('project_init_failed') },
      },
    },
    ready: {},
    error: {},
  },
})
