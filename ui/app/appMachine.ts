/*
 * Decides which stage the application is in, from the checks at the start through greeting and
 * sign-in to the signed-in areas. Each stage starts its work as an invoked actor, whose result
 * picks the next stage and fills the context that all stages share; other events come from the
 * user's choices. Start-up, greeting, sign-in and a repeated session check all lead through
 * checkingAuth, the one way into ready. The larger states are built separately on the same setup
 * and joined at the end, so they name targets outside themselves from the root, as in
 * "#app.checkingAuth".
 */
import { createActorContext } from '@xstate/react'
import {
  assertEvent,
  assign,
  type ErrorActorEvent,
  type EventObject,
  fromCallback,
  fromPromise,
  setup,
} from 'xstate'
import type { AssetProgress } from '../../common/assets'
import { textOrNull } from '../../common/checks'
import { unregisterPush } from '../areas/notifications/push'
import {
  invokeAssetsCheck,
  invokeAssetsDownload,
  invokeCheckFfmpeg,
  invokeInitStorage,
  invokeMigrateDefaultProject,
  invokeWinShow,
  onHostEvent,
} from '../client/ipcClient'
import {
  describeError,
  inBackground,
  logError,
  reportActorError,
  reportStatusError,
} from '../client/logging'
import { resetQueryCache } from '../client/queryClient'
import { type Language, storedLanguage, switchLanguage } from '../i18n/i18n'
import { recall, remember } from '../kit/remember'
import { checkSession, type SessionUser, signOut } from '../online/account'
import {
  type DeviceLogin,
  deviceInitiate,
  deviceWait,
  postDeviceCancel,
  type SignInMethod,
} from '../online/deviceSignIn'
import { onSessionRefused, UnreachableError } from '../online/serviceRequest'
import { losses } from '../project/work'
import { hideSplash } from './startUp/hideSplash'

/** Holds the text "true" once the user has finished the greeting. */
export const ONBOARDING_COMPLETE_KEY = 'quorvane:onboarding-complete'

/** Holds the text "true" once somebody has signed in on this computer. */
export const KNOWS_USER_KEY = 'quorvane:knows-user'

/** Of waiting for an approval; then the user may ask for a new code. */
const RETRY_OFFERED_AFTER_MS = 30_000

/**
 * Why the last attempt to sign in, or to check who is signed in, came to nothing; `ended` when the
 * service has signed the user out.
 */
export type LoginProblem = 'unreachable' | 'failed' | 'ended'

interface AppContext {
  /** "idle" until the first probe has answered. */
  ffmpegStatus: 'idle' | 'ready' | 'error'
  /**
   * Replaced at each probe, so a later success sets it back to null.
   */
  ffmpegError: string | null
  /**
   * Also "missing" when the check itself failed: the download is then tried rather than the start
   * given up.
   */
  assetStatus: 'checking' | 'ready' | 'missing' | 'downloading' | 'error'
  /** Of the download that runs or has failed. */
  assetProgress: AssetProgress | null
  /**
   * Cleared whenever a download starts, so a retry doesn't show the old failure.
   */
  assetError: string | null
  /** Empty when the storage could not be prepared. */
  storageBaseDir: string | null
  /**
   * Read from storage once, when the context is made. COMPLETE_ONBOARDING changes this field
   * alone; the machine doesn't write the stored key.
   */
  onboardingComplete: boolean
  /**
   * Changed before the switch is attempted, and kept even if the switch fails.
   */
  selectedLanguage: Language

  /**
   * Set when a session check succeeds and cleared on leaving loggingOut, whether or not the
   * service accepted the sign-out.
   */
  user: SessionUser | null
  loginMethod: SignInMethod | null
  deviceLogin: DeviceLogin | null
  /**
   * Cleared when a sign-in starts and on entering checkingAuth, so it speaks of the latest
   * attempt.
   */
  loginProblem: LoginProblem | null
  /** Somebody was signed in and may still be; only the service could not say so. */
  canRetrySession: boolean
}

/**
 * The ASSET_ events other than the retry, and SESSION_REFUSED, are sent back by actors of this
 * machine. An event that the current state doesn't handle is dropped: START_LOGIN, for example,
 * has no effect while a sign-in is already running.
 */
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
  | { type: 'SESSION_REFUSED' }
  | { type: 'STAY' }

/**
 * Turns a failed call into the status "error" instead of rejecting. The states that invoke it rely
 * on this: they have no onError and would otherwise be stuck.
 */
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

/**
 * The part of the context that a probe decides. Both fields are written together, so a status
 * "ready" can't keep an old error text.
 */
const ffmpegFound = ({ status, error }: Awaited<ReturnType<typeof probeFfmpeg>>) => ({
  ffmpegStatus: status,
  ffmpegError: error ?? null,
})

/** Of an actor, as named actions find it. */
const failureOf = (event: EventObject) => (event as ErrorActorEvent).error

/**
 * Actors, guards and actions are registered by name, so that the states below can refer to them
 * and a test can replace single ones through `provide`.
 */
const app = setup({
  types: {
    context: {} as AppContext,
    events: {} as AppEvent,
  },

  actors: {
    probeFfmpeg: fromPromise(probeFfmpeg),
    initStorage: fromPromise(() => invokeInitStorage()),
    migrate: fromPromise(() => invokeMigrateDefaultProject()),
    checkAssets: fromPromise(() => invokeAssetsCheck()),
    /** Goes on in the host when it is stopped here. */
    downloadAssets: fromCallback<AppEvent>(({ sendBack }) => {
      // Both outcomes are handlers of the same `then`, so a download ends in exactly one of
      // ASSET_DONE and ASSET_FAILED.
      invokeAssetsDownload().then(
        () => sendBack({ type: 'ASSET_DONE' }),
        (failure) => {
          const error = describeError(failure)
          logError(`[assets] download failed: ${error}`)
          sendBack({ type: 'ASSET_FAILED', error })
        },
      )
      // The returned function ends the subscription when the machine leaves downloadingAssets;
      // without it each retry would add another listener.
      return onHostEvent('assets:download_progress', (payload) =>
        sendBack({ type: 'ASSET_PROGRESS', payload }),
      )
    }),
    changeLanguage: fromPromise(({ input }: { input: { language: Language } }) =>
      switchLanguage(input.language),
    ),

    checkSession: fromPromise(checkSession),
    hearRefusals: fromCallback<AppEvent>(({ sendBack }) =>
      onSessionRefused(() => sendBack({ type: 'SESSION_REFUSED' })),
    ),
    signOut: fromPromise(() => signOut(unregisterPush)),
    deviceInitiate: fromPromise(
      ({ input, signal }: { input: { method: SignInMethod }; signal: AbortSignal }) =>
        deviceInitiate(input.method, signal),
    ),
    deviceWait: fromPromise(({ input, signal }: { input: { code: string }; signal: AbortSignal }) =>
      deviceWait(input.code, signal),
    ),
  },

  guards: {
    assetsMissing: ({ context }) => context.assetStatus === 'missing',
    // afterAssets asks this before needsOnboarding. A first start without FFmpeg therefore ends in
    // the error state and not in the greeting.
    ffmpegFailed: ({ context }) => context.ffmpegStatus === 'error',
    needsOnboarding: ({ context }) => !context.onboardingComplete,
  },

  actions: {
    selectLanguage: assign(({ event }) => {
      assertEvent(event, 'SELECT_LANGUAGE')
      return { selectedLanguage: event.language }
    }),
    /** The user is in their browser at this moment. */
    comeForward: () => inBackground(invokeWinShow()),
    clearDeviceLogin: assign({ deviceLogin: null, loginMethod: null }),
    endFailedLogin: assign({
      deviceLogin: null,
      loginMethod: null,
      // Reads the error of a failed actor, so this action belongs in onError transitions only. An
      // UnreachableError gives "unreachable", anything else "failed".
      loginProblem: ({ event }) =>
        failureOf(event) instanceof UnreachableError ? 'unreachable' : 'failed',
    }),
    // Has to run before clearDeviceLogin, which removes the code needed here. If the user cancels
    // while the sign-in is still being initiated, there is no code yet and nothing is sent.
    cancelDeviceRequest: ({ context }) => {
      if (context.deviceLogin) postDeviceCancel(context.deviceLogin.code)
    },
  },
})

/**
 * Taken from the setup, so that the helper below accepts just the actors registered there, with
 * their own types of output.
 */
type Invocation = NonNullable<Parameters<typeof app.createStateConfig>[0]['invoke']>

/** A check that the start waits for, whatever comes of it. */
const check = (invoke: Invocation) =>
  app.createStateConfig({
    initial: 'checking',
    states: { checking: { invoke }, done: { type: 'final' } },
  })

/**
 * The four checks run side by side, and the state is done when each has reached its final state. A
 * failure ends its check as well, so it is reported but can't block the start. Example: with
 * FFmpeg and the assets both missing, the download comes next; with only FFmpeg missing,
 * afterAssets leads to the error state. The splash goes away on leaving, whichever way that is.
 */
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
      // Reads the choice from the context, so selectLanguage has to run in the transition that
      // leads here. A failed switch goes on to the same target as a successful one, so it can't
      // hold the user up.
      input: ({ context }) => ({ language: context.selectedLanguage }),
      onDone: target,
      onError: target,
    },
  })

/**
 * The greeting can be completed even while a language change is running, because that event is
 * handled on the outer state. A second choice of language during a change is dropped, as only idle
 * listens for it.
 */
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

/**
 * A sign-in starts from idle, fetches a code and then waits for the approval in the browser. Every
 * failure on the way returns to idle with a reason. Cancelling is handled on deviceFlow, so it
 * works in both steps, and leaving the state aborts the request under way through its signal. To
 * ask for a new code, the running attempt has to be cancelled first, since START_LOGIN is heard in
 * idle alone.
 */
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
          // True only after a session check that couldn't reach the service. After a refusal there
          // is no session to ask about again.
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
            // START_LOGIN has stored the method by the time this is read; the fallback covers the
            // null that the type allows.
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
            // The transition into this state stores the new login first, so the code read here
            // belongs to the current attempt.
            input: ({ context }) => ({ code: context.deviceLogin?.code ?? '' }),
            onDone: {
              target: '#app.checkingAuth',
              actions: ['clearDeviceLogin', 'comeForward'],
            },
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

/** Somebody is signed in, as far as the service has said. */
const ready = app.createStateConfig({
  // Entry and the listener for refusals belong to the outer state, so moves between the inner
  // states don't repeat them. The first refusal starts one check, and doubted drops any that
  // follow, so a burst of them costs one request. An unreachable service proves nothing and trust
  // returns; any other failure means the session has ended. After STAY, a further refusal asks the
  // user again only when losses() is empty. LOGOUT in ended takes precedence over the outer one
  // and records the reason.
  entry: () => remember(KNOWS_USER_KEY, 'true'),
  invoke: { src: 'hearRefusals' },
  on: { LOGOUT: 'loggingOut' },
  initial: 'trusted',
  states: {
    trusted: { on: { SESSION_REFUSED: 'doubted' } },
    doubted: {
      invoke: {
        src: 'checkSession',
        onDone: 'trusted',
        onError: [
          { guard: ({ event }) => event.error instanceof UnreachableError, target: 'trusted' },
          { target: 'ended' },
        ],
      },
    },
    /** Who lets their work go on signs in again when it is done and they need the service. */
    ended: {
      on: { LOGOUT: { target: '#app.loggingOut', actions: assign({ loginProblem: 'ended' }) } },
      initial: 'leaving',
      states: {
        leaving: { on: { STAY: 'staying' } },
        staying: {
          on: { SESSION_REFUSED: { guard: () => losses().length === 0, target: 'leaving' } },
        },
      },
    },
  },
})

/** The root of all screens: start-up, sign-in, and then the areas of the application. */
export const appMachine = app.createMachine({
  id: 'app',
  // A function, so that the stored values are read when a machine is created and not when the
  // module is loaded.
  context: () => ({
    ffmpegStatus: 'idle',
    ffmpegError: null,
    assetStatus: 'checking',
    assetProgress: null,
    assetError: null,
    storageBaseDir: null,
    onboardingComplete: recall(ONBOARDING_COMPLETE_KEY, textOrNull) === 'true',
    selectedLanguage: storedLanguage(),
    user: null,
    loginMethod: null,
    deviceLogin: null,
    loginProblem: null,
    canRetrySession: false,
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

/**
 * Components below its Provider share one running machine and reach it through the hooks of this
 * object.
 */
export const AppMachineContext = createActorContext(appMachine)
