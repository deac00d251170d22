import { createActorContext } from '@xstate/react'
import { assign, fromPromise, setup } from 'xstate'
import type { ProjectMeta } from '../../common/projects'
import { type Language, storedLanguage, switchLanguage } from '../i18n/i18n'
import { clearSessionToken } from '../online/session'
import { invokeListProjects } from './client/ipcClient'
import { reportActorError } from './client/logging'

export interface SessionUser {
  id: string
  name: string
  email: string
  /** Address of the user's picture. */
  image: string | null
  /** Milliseconds since the epoch; null when the service gives no valid time. */
  createdAt: number | null
}

interface AppContext {
  user: SessionUser | null
  projectList: ProjectMeta[]
  selectedLanguage: Language
}

type AppEvent =
  | { type: 'REFRESH_PROJECTS' }
  | { type: 'SELECT_LANGUAGE'; language: Language }
  | { type: 'LOGOUT' }

/** What every screen shares: who is signed in, the projects and the language. */
export const appMachine = setup({
  types: { context: {} as AppContext, events: {} as AppEvent },
  actors: {
    listProjects: fromPromise(() => invokeListProjects()),
    changeLanguage: fromPromise(({ input }: { input: { language: Language } }) =>
      switchLanguage(input.language),
    ),
  },
}).createMachine({
  context: () => ({ user: null, projectList: [], selectedLanguage: storedLanguage() }),
  initial: 'ready',
  states: {
    ready: {
      initial: 'loadingProjects',
      states: {
        loadingProjects: {
          // The list under way may have been read before what has changed since.
          on: { REFRESH_PROJECTS: { target: 'loadingProjects', reenter: true } },
          invoke: {
            src: 'listProjects',
            onDone: {
              target: 'projectList',
              actions: assign({ projectList: ({ event }) => event.output }),
            },
            onError: {
              target: 'projectList',
              actions: [reportActorError('project_list_failed'), assign({ projectList: [] })],
            },
          },
        },
        projectList: {
          on: {
            REFRESH_PROJECTS: 'loadingProjects',
            SELECT_LANGUAGE: {
              target: 'changingLanguage',
              actions: assign({ selectedLanguage: ({ event }) => event.language }),
            },
          },
        },
        changingLanguage: {
          invoke: {
            src: 'changeLanguage',
            input: ({ context }) => ({ language: context.selectedLanguage }),
            onDone: 'projectList',
            onError: 'projectList',
          },
        },
      },
      on: {
        LOGOUT: { actions: [() => clearSessionToken(), assign({ user: null })] },
      },
    },
  },
})

export const AppMachineContext = createActorContext(appMachine)
