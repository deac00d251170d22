import { createActorContext } from '@xstate/react'
import {
  type ActorRefFrom,
  assertEvent,
  assign,
  type ErrorActorEvent,
  type EventObject,
  emit,
  fromCallback,
  fromPromise,
  setup,
  stopChild,
} from 'xstate'
import type { AssetProgress } from '../../common/assets'
import type { ProjectMeta } from '../../common/projects'
import { type Language, storedLanguage, switchLanguage } from '../i18n/i18n'
import { checkSession, type SessionUser, signOut } from '../online/account'
import {
  type DeviceLogin,
  deviceInitiate,
  deviceWait,
  postDeviceCancel,
  type SignInMethod,
} from '../online/deviceSignIn'
import { UnreachableError } from '../online/serviceRequest'
import {
  invokeAssetsCheck,
  invokeAssetsDownload,
  invokeCheckFfmpeg,
  invokeCreateProject,
  invokeDeleteProject,
  invokeInitStorage,
  invokeListProjects,
  invokeMigrateDefaultProject,
  invokeRenameProject,
  invokeTiktokRuntimeCheck,
  onHostEvent,
} from '../client/ipcClient'
import { describeError, logError, reportActorError, reportStatusError } from '../client/logging'
import { type OpenedProject, projectMachine } from '../project/projectMachine'
import { resetQueryCache } from '../client/queryClient'
import { hideSplash } from './startUp/hideSplash'

/** Holds the text "true" once the user has finished the greeting. */
export const ONBOARDING_COMPLETE_KEY = 'quorvane:onboarding-complete'

/** Of waiting for an approval; then the user may ask for a new code. */
const RETRY_OFFERED_AFTER_MS = 30_000

/** Why the last attempt to sign in, or to check who is signed in, came to nothing. */
export type LoginProblem = 'unreachable' | 'failed'

interface AppContext {
  /** "idle" until the first probe has answered. */
  ffmpegStatus: 'idle' | 'ready' | 'error'
  ffmpegError: string | null
  assetStatus: 'checking' | 'ready' | 'missing' | 'downloading' | 'error'
  /** Of the download that runs or has failed. */
  assetProgress: AssetProgress | null
  assetError: string | null
  /** Of the program that posts to TikTok. */
  runtimeStatus: 'checking' | 'ready' | 'missing'
  /** Empty when the storage could not be prepared. */
  storageBaseDir: string | null
  onboardingComplete: boolean
  selectedLanguage: Language

  user: SessionUser | null
  loginMethod: SignInMethod | null
  deviceLogin: DeviceLogin | null
  loginProblem: LoginProblem | null
  /** Somebody was signed in and may still be; only the service could not say so. */
  canRetrySession: boolean

  projectList: ProjectMeta[]
  /** The list is empty because it could not be read. */
  isProjectListUnread: boolean
  /** The user has asked for it, and it opens as soon as nothing else is under way. */
  pendingProjectOpen: OpenedProject | null
  activeProjectId: string | null
  activeProjectRef: ActorRefFrom<typeof projectMachine> | null
}

type AppEvent =
  | { type: 'RETRY_ASSETS' }
  | { type: 'RETRY_FFMPEG' }
  | { type: 'ASSET_PROGRESS'; payload: AssetProgress }
  | { type: 'ASSET_DONE' }
  | { type: 'ASSET_FAILED'; error: string }
  | { type: 'SELECT_LANGUAGE'; language: Language }
  | { type: 'COMPLETE_ONBOARDING' }
  | { type: 'START_LOGIN'; method: SignInMethod }
  | { type: 'CANCEL_LOGIN' }
  | { type: 'RETRY_SESSION' }
  | { type: 'LOGOUT' }
  | { type: 'REFRESH_PROJECTS' }
  | { type: 'CREATE_PROJECT'; name: string; parentPath: string }
  | { type: 'RENAME_PROJECT'; projectId: string; newName: string }
  | { type: 'DELETE_PROJECT'; projectId: string; deleteFiles: boolean }
  | { type: 'OPEN_PROJECT'; projectId: string; projectName: string }
  | { type: 'CLOSE_PROJECT' }

/** Told to the screens, which say in the user's words what went wrong. */
interface ProjectActionFailed {
  type: 'projectActionFailed'
  error: unknown
}

async function probeFfmpeg(): Promise<{ status: 'ready' | 'error'; error?: string }> {
  try {
    const { available, error } = await invokeCheckFfmpeg()
    return available
      ? { status: 'ready' }
      : { status: 'error', error: error || 'FFmpeg not available' }
  } catch (error) {
    return { status: 'error', error: describeError(error) }
  }
}

const ffmpegFound = ({ status, error }: Awaited<ReturnType<typeof probeFfmpeg>>) => ({
  ffmpegStatus: status,
  ffmpegError: error ?? null,
})

/** The project that the user has asked for, when the list has it. */
function findPendingProject({ pendingProjectOpen, projectList }: AppContext) {
  return projectList.find(({ id }) => id === pendingProjectOpen?.projectId)
}

/** Of an actor, as named actions find it. */
const failureOf = (event: EventObject) => (event as ErrorActorEvent).error

const app = setup({
  types: {
    context: {} as AppContext,
    events: {} as AppEvent,
    emitted: {} as ProjectActionFailed,
  },

  actors: {
    probeFfmpeg: fromPromise(probeFfmpeg),
    initStorage: fromPromise(() => invokeInitStorage()),
    migrate: fromPromise(() => invokeMigrateDefaultProject()),
    checkAssets: fromPromise(() => invokeAssetsCheck()),
    checkRuntime: fromPromise(() => invokeTiktokRuntimeCheck()),
    /** Goes on in the host when it is stopped here. */
    downloadAssets: fromCallback<AppEvent>(({ sendBack }) => {
      invokeAssetsDownload().then(
        () => sendBack({ type: 'ASSET_DONE' }),
        (failure) => {
          const error = describeError(failure)
          logError(`[assets] download failed: ${error}`)
          sendBack({ type: 'ASSET_FAILED', error })
        },
      )
      return onHostEvent('assets:download_progress', (payload) =>
        sendBack({ type: 'ASSET_PROGRESS', payload }),
      )
    }),
    changeLanguage: fromPromise(({ input }: { input: { language: Language } }) =>
      switchLanguage(input.language),
    ),

    checkSession: fromPromise(checkSession),
    signOut: fromPromise(signOut),
    deviceInitiate: fromPromise(
      ({ input, signal }: { input: { method: SignInMethod }; signal: AbortSignal }) =>
        deviceInitiate(input.method, signal),
    ),
    deviceWait: fromPromise(({ input, signal }: { input: { code: string }; signal: AbortSignal }) =>
      deviceWait(input.code, signal),
    ),

    listProjects: fromPromise(() => invokeListProjects()),
    createProject: fromPromise(({ input }: { input: { name: string; parentPath: string } }) =>
      invokeCreateProject(input.name, input.parentPath),
    ),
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
    assetsMissing: ({ context }) => context.assetStatus === 'missing',
    ffmpegFailed: ({ context }) => context.ffmpegStatus === 'error',
    needsOnboarding: ({ context }) => !context.onboardingComplete,
    hasPendingProjectOpen: ({ context }) => context.pendingProjectOpen !== null,
    hasResolvablePendingProjectOpen: ({ context }) => findPendingProject(context) !== undefined,
    hasPendingProjectOpenForOtherProject: ({ context }) => {
      const project = findPendingProject(context)
      return project !== undefined && project.id !== context.activeProjectId
    },
  },

  actions: {
    selectLanguage: assign(({ event }) => {
      assertEvent(event, 'SELECT_LANGUAGE')
      return { selectedLanguage: event.language }
    }),
    clearDeviceLogin: assign({ deviceLogin: null, loginMethod: null }),
    endFailedLogin: assign({
      deviceLogin: null,
      loginMethod: null,
      loginProblem: ({ event }) =>
        failureOf(event) instanceof UnreachableError ? 'unreachable' : 'failed',
    }),
    cancelDeviceRequest: ({ context }) => {
      if (context.deviceLogin) postDeviceCancel(context.deviceLogin.code)
    },
    queueProjectOpen: assign(({ event }) => {
      assertEvent(event, 'OPEN_PROJECT')
      const { projectId, projectName } = event
      return { pendingProjectOpen: { projectId, projectName } }
    }),
    clearPendingProjectOpen: assign({ pendingProjectOpen: null }),
    activatePendingProject: assign(({ context, spawn }) => {
      const project = findPendingProject(context)
      if (!project) return { pendingProjectOpen: null }
      const input = { projectId: project.id, projectName: project.name }
      return {
        pendingProjectOpen: null,
        activeProjectId: project.id,
        activeProjectRef: spawn('projectMachine', { id: 'activeProject', input }),
      }
    }),
    forgetActiveProject: assign({ activeProjectRef: null, activeProjectId: null }),
    emitRefusal: emit(({ event }) => ({
      type: 'projectActionFailed' as const,
      error: failureOf(event),
    })),
  },
})

type Invocation = NonNullable<Parameters<typeof app.createStateConfig>[0]['invoke']>

/** A check that the start waits for, whatever comes of it. */
const check = (invoke: Invocation) =>
  app.createStateConfig({
    initial: 'checking',
    states: { checking: { invoke }, done: { type: 'final' } },
  })

const initializing = app.createStateConfig({
  type: 'parallel',
  exit: hideSplash,
  states: {
    ffmpeg: check({
      src: 'probeFfmpeg',
      onDone: {
        target: 'done',
        actions: [
          ({ event }) => reportStatusError('startup_ffmpeg_unavailable', event.output),
          assign(({ event }) => ffmpegFound(event.output)),
        ],
      },
    }),
    storage: check({
      src: 'initStorage',
      onDone: { target: 'done', actions: assign({ storageBaseDir: ({ event }) => event.output }) },
      onError: {
        target: 'done',
        actions: [reportActorError('startup_storage_init_failed'), assign({ storageBaseDir: '' })],
      },
    }),
    migration: check({
      src: 'migrate',
      onDone: 'done',
      onError: { target: 'done', actions: reportActorError('startup_migration_failed') },
    }),
    assets: check({
      src: 'checkAssets',
      onDone: {
        target: 'done',
        actions: assign({ assetStatus: ({ event }) => (event.output.ready ? 'ready' : 'missing') }),
      },
      onError: {
        target: 'done',
        actions: [
          reportActorError('startup_asset_check_failed'),
          assign({ assetStatus: 'missing' }),
        ],
      },
    }),
    tiktokEngine: check({
      src: 'checkRuntime',
      onDone: {
        target: 'done',
        actions: assign({
          runtimeStatus: ({ event }) => (event.output.ready ? 'ready' : 'missing'),
        }),
      },
      onError: {
        target: 'done',
        actions: [
          reportActorError('startup_tiktok_runtime_check_failed'),
          assign({ runtimeStatus: 'missing' }),
        ],
      },
    }),
  },
  onDone: [
    { guard: 'assetsMissing', target: '#app.downloadingAssets' },
    { target: '#app.afterAssets' },
  ],
})

/** Switches the language, and then goes on. */
const switchingLanguage = (target: string) =>
  app.createStateConfig({
    invoke: {
      src: 'changeLanguage',
      input: ({ context }) => ({ language: context.selectedLanguage }),
      onDone: target,
      onError: target,
    },
  })

const onboarding = app.createStateConfig({
  initial: 'idle',
  states: {
    idle: { on: { SELECT_LANGUAGE: { target: 'changingLanguage', actions: 'selectLanguage' } } },
    changingLanguage: switchingLanguage('idle'),
  },
  on: {
    COMPLETE_ONBOARDING: {
      target: '#app.checkingAuth',
      actions: assign({ onboardingComplete: true }),
    },
  },
})

const login = app.createStateConfig({
  initial: 'idle',
  states: {
    idle: {
      on: {
        START_LOGIN: {
          target: 'deviceFlow',
          actions: assign({ loginMethod: ({ event }) => event.method, loginProblem: null }),
        },
        RETRY_SESSION: {
          guard: ({ context }) => context.canRetrySession,
          target: '#app.checkingAuth',
        },
      },
    },
    deviceFlow: {
      initial: 'initiating',
      on: {
        CANCEL_LOGIN: { target: 'idle', actions: ['cancelDeviceRequest', 'clearDeviceLogin'] },
      },
      states: {
        initiating: {
          invoke: {
            src: 'deviceInitiate',
            input: ({ context }) => ({ method: context.loginMethod ?? 'google' }),
            onDone: {
              target: 'polling',
              actions: assign({ deviceLogin: ({ event }) => event.output }),
            },
            onError: {
              target: '#app.login.idle',
              actions: [reportActorError('device_login_initiate_failed'), 'endFailedLogin'],
            },
          },
        },
        // The wait belongs to the whole state, so that offering a new attempt doesn't end it.
        polling: {
          initial: 'waiting',
          invoke: {
            src: 'deviceWait',
            input: ({ context }) => ({ code: context.deviceLogin?.code ?? '' }),
            onDone: { target: '#app.checkingAuth', actions: 'clearDeviceLogin' },
            onError: {
              target: '#app.login.idle',
              actions: [reportActorError('device_login_wait_failed'), 'endFailedLogin'],
            },
          },
          states: {
            waiting: { after: { [RETRY_OFFERED_AFTER_MS]: 'retryAvailable' } },
            retryAvailable: {},
          },
        },
      },
    },
  },
})

const ready = app.createStateConfig({
  initial: 'loadingProjects',
  exit: [stopChild('activeProject'), 'forgetActiveProject', 'clearPendingProjectOpen'],
  on: {
    OPEN_PROJECT: { actions: 'queueProjectOpen' },
    CLOSE_PROJECT: { actions: 'clearPendingProjectOpen' },
    LOGOUT: '#app.loggingOut',
  },
  states: {
    loadingProjects: {
      // The list under way may have been read before what has changed since.
      on: { REFRESH_PROJECTS: { target: 'loadingProjects', reenter: true } },
      invoke: {
        src: 'listProjects',
        onDone: {
          target: 'projectList',
          actions: assign(({ event }) => ({
            projectList: event.output,
            isProjectListUnread: false,
          })),
        },
        onError: {
          target: 'projectList',
          actions: [
            reportActorError('project_list_failed'),
            assign({ projectList: [], isProjectListUnread: true }),
          ],
        },
      },
    },
    projectList: {
      always: [
        { guard: 'hasResolvablePendingProjectOpen', target: 'openingProject' },
        { guard: 'hasPendingProjectOpen', actions: 'clearPendingProjectOpen' },
      ],
      on: {
        CREATE_PROJECT: 'creatingProject',
        RENAME_PROJECT: 'renamingProject',
        DELETE_PROJECT: 'deletingProject',
        REFRESH_PROJECTS: 'loadingProjects',
        SELECT_LANGUAGE: { target: 'changingLanguage', actions: 'selectLanguage' },
      },
    },
    creatingProject: {
      invoke: {
        src: 'createProject',
        input: ({ event }) => {
          assertEvent(event, 'CREATE_PROJECT')
          return event
        },
        onDone: {
          target: 'loadingProjects',
          actions: assign({
            pendingProjectOpen: ({ event: { output } }) => ({
              projectId: output.id,
              projectName: output.name,
            }),
          }),
        },
        onError: {
          target: 'loadingProjects',
          actions: [reportActorError('project_create_failed'), 'emitRefusal'],
        },
      },
    },
    renamingProject: {
      invoke: {
        src: 'renameProject',
        input: ({ event }) => {
          assertEvent(event, 'RENAME_PROJECT')
          return event
        },
        onDone: 'loadingProjects',
        onError: {
          target: 'loadingProjects',
          actions: [reportActorError('project_rename_failed'), 'emitRefusal'],
        },
      },
    },
    deletingProject: {
      invoke: {
        src: 'deleteProject',
        input: ({ event }) => {
          assertEvent(event, 'DELETE_PROJECT')
          return event
        },
        onDone: 'loadingProjects',
        onError: {
          target: 'loadingProjects',
          actions: [reportActorError('project_delete_failed'), 'emitRefusal'],
        },
      },
    },
    openingProject: { entry: 'activatePendingProject', always: 'projectActive' },
    projectActive: {
      always: [
        { guard: 'hasPendingProjectOpenForOtherProject', target: 'closingProject' },
        { guard: 'hasPendingProjectOpen', actions: 'clearPendingProjectOpen' },
      ],
      on: {
        CLOSE_PROJECT: { target: 'closingProject', actions: 'clearPendingProjectOpen' },
        SELECT_LANGUAGE: { target: 'changingLanguageInProject', actions: 'selectLanguage' },
      },
    },
    closingProject: {
      entry: [stopChild('activeProject'), 'forgetActiveProject'],
      always: 'projectList',
    },
    changingLanguage: switchingLanguage('projectList'),
    changingLanguageInProject: switchingLanguage('projectActive'),
  },
})

/** The root of all screens: start-up, sign-in, and then the projects, of which one may be open. */
export const appMachine = app.createMachine({
  id: 'app',
  context: () => ({
    ffmpegStatus: 'idle',
    ffmpegError: null,
    assetStatus: 'checking',
    assetProgress: null,
    assetError: null,
    runtimeStatus: 'checking',
    storageBaseDir: null,
    onboardingComplete: localStorage.getItem(ONBOARDING_COMPLETE_KEY) === 'true',
    selectedLanguage: storedLanguage(),
    user: null,
    loginMethod: null,
    deviceLogin: null,
    loginProblem: null,
    canRetrySession: false,
    projectList: [],
    isProjectListUnread: false,
    pendingProjectOpen: null,
    activeProjectId: null,
    activeProjectRef: null,
  }),
  initial: 'initializing',
  states: {
    initializing,

    downloadingAssets: {
      entry: assign({ assetStatus: 'downloading', assetError: null }),
      invoke: { src: 'downloadAssets' },
      on: {
        ASSET_PROGRESS: { actions: assign({ assetProgress: ({ event }) => event.payload }) },
        ASSET_DONE: {
          target: 'reprobingFfmpeg',
          actions: assign({ assetStatus: 'ready', assetProgress: null }),
        },
        ASSET_FAILED: {
          target: 'assetsError',
          actions: assign({ assetStatus: 'error', assetError: ({ event }) => event.error }),
        },
      },
    },
    assetsError: { on: { RETRY_ASSETS: 'downloadingAssets' } },
    reprobingFfmpeg: {
      invoke: {
        src: 'probeFfmpeg',
        onDone: {
          target: 'afterAssets',
          actions: [
            ({ event }) =>
              reportStatusError('startup_ffmpeg_unavailable_after_download', event.output),
            assign(({ event }) => ffmpegFound(event.output)),
          ],
        },
      },
    },
    afterAssets: {
      always: [
        { guard: 'ffmpegFailed', target: 'error' },
        { guard: 'needsOnboarding', target: 'onboarding' },
        { target: 'checkingAuth' },
      ],
    },
    /** FFmpeg comes with the assets, so these are fetched again. */
    error: { on: { RETRY_FFMPEG: 'downloadingAssets' } },

    onboarding,

    checkingAuth: {
      entry: assign({ loginProblem: null, canRetrySession: false }),
      invoke: {
        src: 'checkSession',
        onDone: {
          target: 'ready',
          actions: [assign({ user: ({ event }) => event.output }), resetQueryCache],
        },
        onError: {
          target: 'login',
          actions: [
            reportActorError('startup_session_check_failed'),
            assign(({ event }) =>
              event.error instanceof UnreachableError
                ? { loginProblem: 'unreachable', canRetrySession: true }
                : {},
            ),
          ],
        },
      },
    },

    login,

    loggingOut: {
      invoke: { src: 'signOut', onDone: 'login', onError: 'login' },
      exit: assign({ user: null }),
    },

    ready,
  },
})

export const AppMachineContext = createActorContext(appMachine)
