import { type ActorRefFrom, assign, fromPromise, setup } from 'xstate'
import { batchAutoStarter } from '../areas/videos/batchAutoStarter'
import { batchMachine } from '../areas/videos/batchMachine'
import { loadBatchOutputs } from '../areas/videos/batchOutputs'
import { mediaPoolMachine } from '../areas/videos/mediaPoolMachine'
import { restoredPools } from '../areas/videos/pools'
import { invokeGetProjectDir, invokeLoadPools } from '../client/ipcClient'
import { reportActorError } from '../client/logging'
import { migrateStoredProjectPaths } from './storedProjectPaths'

export interface OpenedProject {
  projectId: string
  projectName: string
}

interface ProjectContext extends OpenedProject {
  /** Null until the project is ready. */
  projectDir: string | null
  /** These two are there once the project is ready. */
  mediaPoolRef: ActorRefFrom<typeof mediaPoolMachine> | null
  batchRef: ActorRefFrom<typeof batchMachine> | null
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

async function openProject(projectId: string) {
  const projectDir = await fetchProjectDir(projectId)
  const [pools, outputs] = await Promise.all([
    invokeLoadPools(projectDir),
    loadBatchOutputs(projectDir),
  ])
  return { projectDir, pools: restoredPools(pools), outputs }
}

/** The open project, from its opening until its parent stops it. */
export const projectMachine = setup({
  types: { context: {} as ProjectContext, input: {} as OpenedProject },
  actors: {
    openProject: fromPromise(({ input }: { input: { projectId: string } }) =>
      openProject(input.projectId),
    ),
    mediaPoolMachine,
    batchMachine,
    batchAutoStarter,
  },
}).createMachine({
  id: 'project',
  context: ({ input }) => ({ ...input, projectDir: null, mediaPoolRef: null, batchRef: null }),
  initial: 'loading',
  states: {
    loading: {
      invoke: {
        src: 'openProject',
        input: ({ context }) => ({ projectId: context.projectId }),
        onDone: {
          target: 'ready',
          actions: assign(({ event, spawn }) => {
            const { projectDir, pools, outputs } = event.output
            return {
              projectDir,
              mediaPoolRef: spawn('mediaPoolMachine', {
                id: 'mediaPool',
                input: { projectDir, pools },
              }),
              batchRef: spawn('batchMachine', { id: 'batch', input: { projectDir, outputs } }),
            }
          }),
        },
        onError: { target: 'error', actions: reportActorError('project_init_failed') },
      },
    },
    ready: {
      invoke: {
        src: 'batchAutoStarter',
        input: ({ context: { mediaPoolRef, batchRef } }) => {
          if (!mediaPoolRef || !batchRef) throw new Error('The project is not open yet.')
          return { mediaPoolRef, batchRef }
        },
      },
    },
    error: {},
  },
})
