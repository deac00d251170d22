import { createActorContext } from '@xstate/react'
import {
  type ActorRefFrom,
  and,
  assertEvent,
  assign,
  type DoneActorEvent,
  type ErrorActorEvent,
  type EventObject,
  emit,
  fromPromise,
  not,
  type SnapshotFrom,
  setup,
  stateIn,
  stopChild,
} from 'xstate'
import type { ProjectMeta } from '../../common/projects'
import {
  invokeCreateProject,
  invokeDeleteProject,
  invokeListProjects,
  invokeRenameProject,
} from '../client/ipcClient'
import { reportActorError } from '../client/logging'
import { forgetUnsaved } from './backgroundSaves'
import { findLeftProject, forgetLeftProject, noteLeftProject } from './leftProject'
import { type OpenedProject, projectMachine } from './projectMachine'
import { takeUpProject } from './takeUpProject'
import { isAtRest, type ProjectWork } from './work'

interface ProjectsInput {
  /** What the areas do in every open project. */
  works: readonly ProjectWork[]
}

interface ProjectsContext extends ProjectsInput {
  projectList: ProjectMeta[]
  /** The list is empty because it could not be read. */
  isProjectListUnread: boolean
  /**
   * The user has asked for it, or had left it at work before the page was loaded again. It opens as soon as the
   * list has it.
   */
  pendingProjectOpen: Pick<OpenedProject, 'projectId'> | null
  activeProjectId: string | null
  activeProjectRef: ActorRefFrom<typeof projectMachine> | null
  /** The user is elsewhere, and the project closes as soon as its work is done. */
  isLeft: boolean
}

type ProjectsEvent =
  | { type: 'REFRESH_PROJECTS' }
  | { type: 'CREATE_PROJECT'; name: string; parentPath: string }
  /** Of a folder that is a project's already. */
  | { type: 'TAKE_UP_PROJECT'; dir: string }
  | { type: 'RENAME_PROJECT'; projectId: string; newName: string }
  | { type: 'DELETE_PROJECT'; projectId: string; deleteFiles: boolean }
  | { type: 'OPEN_PROJECT'; projectId: string; projectName: string }
  | { type: 'CLOSE_PROJECT' }
  /** The user comes to a page of the project, or goes to one outside of it. */
  | { type: 'ENTER_PROJECT' }
  | { type: 'LEAVE_PROJECT' }
  /** From the open project. */
  | { type: 'WORK_DONE' }

/** Told to the screens, which say in the user's words what went wrong. */
interface ProjectActionFailed {
  type: 'projectActionFailed'
  error: unknown
}

/** The project that the user has asked for, when the list has it. */
const findPendingProject = ({ pendingProjectOpen, projectList }: ProjectsContext) =>
  projectList.find(({ id }) => id === pendingProjectOpen?.projectId)

/** Of an actor, as named actions find it. */
const failureOf = (event: EventObject) => (event as ErrorActorEvent).error
const projectOf = (event: EventObject) => (event as DoneActorEvent<ProjectMeta>).output

const projects = setup({
  types: {
    context: {} as ProjectsContext,
    input: {} as ProjectsInput,
    events: {} as ProjectsEvent,
    emitted: {} as ProjectActionFailed,
  },
  actors: {
    listProjects: fromPromise(() => invokeListProjects()),
    createProject: fromPromise(
      async ({ input }: { input: { name: string; parentPath: string } }) => {
        const project = await invokeCreateProject(input.name, input.parentPath)
        if (project.dir) forgetUnsaved(project.dir)
        return project
      },
    ),
    takeUpProject: fromPromise(({ input }: { input: { dir: string } }) => takeUpProject(input.dir)),
    renameProject: fromPromise(({ input }: { input: { projectId: string; newName: string } }) =>
      invokeRenameProject(input.projectId, input.newName),
    ),
    deleteProject: fromPromise(
      ({ input }: { input: { projectId: string; deleteFiles: boolean } }) =>
        invokeDeleteProject(input.projectId, input.deleteFiles),
    ),
    projectMachine,
  },
  guards: {
    isListKnown: stateIn({ list: 'known' }),
    hasPendingProjectOpen: ({ context }) => context.pendingProjectOpen !== null,
    hasResolvablePendingProjectOpen: ({ context }) => findPendingProject(context) !== undefined,
    hasPendingProjectOpenForOtherProject: ({ context }) => {
      const project = findPendingProject(context)
      return project !== undefined && project.id !== context.activeProjectId
    },
    isAtRest: () => isAtRest(),
    isLeft: ({ context }) => context.isLeft,
  },
  actions: {
    clearPendingProjectOpen: assign({ pendingProjectOpen: null }),
    activatePendingProject: assign(({ context, spawn }) => {
      const project = findPendingProject(context)
      if (!project) return { pendingProjectOpen: null }
      const input = { projectId: project.id, projectName: project.name, works: context.works }
      return {
        pendingProjectOpen: null,
        activeProjectId: project.id,
        activeProjectRef: spawn('projectMachine', { id: 'activeProject', input }),
        // Also after a reload, or it would close at a first rest, before all areas have taken up their work.
        isLeft: false,
      }
    }),
    openNext: assign(({ event }) => {
      const { id, name } = projectOf(event)
      return { pendingProjectOpen: { projectId: id, projectName: name } }
    }),
    forgetActiveProject: assign({ activeProjectRef: null, activeProjectId: null }),
    noteLeftProject: ({ context }) => noteLeftProject(context.activeProjectId ?? ''),
    forgetLeftProject,
    emitRefusal: emit(({ event }) => ({
      type: 'projectActionFailed' as const,
      error: failureOf(event),
    })),
  },
})

const list = projects.createStateConfig({
  initial: 'loading',
  states: {
    loading: {
      // The list under way may have been read before what has changed since.
      on: { REFRESH_PROJECTS: { target: 'loading', reenter: true } },
      invoke: {
        src: 'listProjects',
        onDone: {
          target: 'known',
          actions: assign(({ event }) => ({
            projectList: event.output,
            isProjectListUnread: false,
          })),
        },
        onError: {
          target: 'known',
          actions: [
            reportActorError('project_list_failed'),
            assign({ projectList: [], isProjectListUnread: true }),
          ],
        },
      },
    },
    known: {
      on: {
        CREATE_PROJECT: 'creating',
        TAKE_UP_PROJECT: 'takingUp',
        RENAME_PROJECT: 'renaming',
        DELETE_PROJECT: 'deleting',
        REFRESH_PROJECTS: 'loading',
        LEAVE_PROJECT: 'loading', // the list tells when the user last worked in it
      },
    },
    creating: {
      invoke: {
        src: 'createProject',
        input: ({ event }) => {
          assertEvent(event, 'CREATE_PROJECT')
          return event
        },
        onDone: { target: 'loading', actions: 'openNext' },
        onError: {
          target: 'loading',
          actions: [reportActorError('project_create_failed'), 'emitRefusal'],
        },
      },
    },
    takingUp: {
      invoke: {
        src: 'takeUpProject',
        input: ({ event }) => {
          assertEvent(event, 'TAKE_UP_PROJECT')
          return event
        },
        onDone: { target: 'loading', actions: 'openNext' },
        onError: {
          target: 'loading',
          actions: [reportActorError('project_take_up_failed'), 'emitRefusal'],
        },
      },
    },
    renaming: {
      invoke: {
        src: 'renameProject',
        input: ({ event }) => {
          assertEvent(event, 'RENAME_PROJECT')
          return event
        },
        onDone: 'loading',
        onError: {
          target: 'loading',
          actions: [reportActorError('project_rename_failed'), 'emitRefusal'],
        },
      },
    },
    deleting: {
      invoke: {
        src: 'deleteProject',
        input: ({ event }) => {
          assertEvent(event, 'DELETE_PROJECT')
          return event
        },
        onDone: 'loading',
        onError: {
          target: 'loading',
          actions: [reportActorError('project_delete_failed'), 'emitRefusal'],
        },
      },
    },
  },
})

const open = projects.createStateConfig({
  initial: 'none',
  on: {
    OPEN_PROJECT: {
      actions: assign(({ event: { projectId, projectName } }) => ({
        pendingProjectOpen: { projectId, projectName },
      })),
    },
    CLOSE_PROJECT: { target: '.none', actions: 'clearPendingProjectOpen' },
  },
  states: {
    none: {
      entry: 'forgetLeftProject', // also at the start, for it may be what crashes the page
      always: [
        {
          guard: and(['isListKnown', 'hasResolvablePendingProjectOpen']),
          target: 'project',
          actions: 'activatePendingProject',
        },
        {
          guard: and(['isListKnown', 'hasPendingProjectOpen']),
          actions: 'clearPendingProjectOpen',
        },
      ],
      on: { LEAVE_PROJECT: { actions: 'clearPendingProjectOpen' } },
    },
    project: {
      exit: [stopChild('activeProject'), 'forgetActiveProject'],
      always: [
        {
          guard: and(['isListKnown', 'hasPendingProjectOpenForOtherProject']),
          target: 'none',
        },
        {
          guard: and(['isListKnown', 'hasPendingProjectOpen']),
          actions: ['clearPendingProjectOpen', assign({ isLeft: false })],
        },
      ],
      on: {
        ENTER_PROJECT: { actions: ['forgetLeftProject', assign({ isLeft: false })] },
        LEAVE_PROJECT: [
          {
            guard: not('isAtRest'),
            actions: ['clearPendingProjectOpen', 'noteLeftProject', assign({ isLeft: true })],
          },
          { target: 'none', actions: 'clearPendingProjectOpen' },
        ],
        WORK_DONE: { guard: 'isLeft', target: 'none' },
        DELETE_PROJECT: {
          guard: ({ context, event }) => event.projectId === context.activeProjectId,
          target: 'none',
        },
      },
    },
  },
})

/** The user's projects, of which one may be open. It lives as long as somebody is signed in. */
export const projectsMachine = projects.createMachine({
  id: 'projects',
  type: 'parallel',
  context: ({ input }) => ({
    ...input,
    projectList: [],
    isProjectListUnread: false,
    pendingProjectOpen: findLeftProject(),
    activeProjectId: null,
    activeProjectRef: null,
    isLeft: false,
  }),
  states: { list, open },
})

export const ProjectsContext = createActorContext(projectsMachine)

/** Whether the list tells all projects that there are. */
export const isListKnown = (state: SnapshotFrom<typeof projectsMachine>): boolean =>
  !state.matches({ list: 'loading' }) && !state.context.isProjectListUnread
