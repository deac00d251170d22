/*
 * Holds the update process as a state machine. While watching, three regions run side by side: one
 * checks at intervals, one checks when the user asks, and one runs the dialog. They share the
 * context and reach each other through raised events: a check stores what it found, then the
 * dialog region decides whether to offer it. Installing lies outside these regions, so entering it
 * stops them all; a failure enters them anew with the dialog open.
 */
import { assign, fromPromise, raise, setup } from 'xstate'
import { type AppUpdateState, isAutoUpdateEnabled } from '../../client/appUpdate'
import {
  invokeNotifyShow,
  invokeUpdaterCheck,
  invokeUpdaterDownloadAndInstall,
} from '../../client/ipcClient'
import { listenIpc } from '../../client/listenIpc'
import { inBackground, logError } from '../../client/logging'
import { NativeCommandError } from '../../client/taggedError'
import { i18n } from '../../i18n/i18n'
import { isUserActive } from '../../kit/isUserActive'
import { mayEndWork } from '../../project/mayEndWork'
import { isAppBusy } from './isAppBusy'

export const UPDATE_CHECK_INTERVAL_MS = 300_000
/**
 * An hour, twelve check intervals: a newer version found meanwhile is the one offered afterwards.
 */
export const UPDATE_SNOOZE_MS = 3_600_000

interface Update {
  version: string
  notes: string | null
}

/**
 * `found` and `offered` can differ: a quiet check may find 1.9.0 while the dialog still shows
 * 1.8.0, and the text must not change under the reader.
 */
interface UpdateContext extends Pick<AppUpdateState, 'download'> {
  /** By the last check. */
  found: Update | null
  /** What the user was last told of. */
  offered: Update | null
  /** What the user is told of the last check that they wanted, offer or installation. */
  outcome: Exclude<AppUpdateState['status'], 'checking'>
}

/**
 * An event that the current state doesn't handle is dropped, so a late INSTALL_FAILED does nothing
 * outside `installing`.
 */
type UpdateEvent =
  | { type: 'CHECK' }
  | { type: 'LATER' }
  | { type: 'REOPEN' }
  | { type: 'INSTALL' }
  | { type: 'DOWNLOAD_PROGRESS'; download: UpdateContext['download'] }
  | { type: 'INSTALL_FAILED' }
  // From one part of the machine to the others.
  | { type: 'QUIETLY_FOUND' }
  | { type: 'OFFER' }

/**
 * Has a class of its own so that the quiet check can tell this lasting condition from a failure
 * worth another try.
 */
class NoReleaseKeyError extends Error {}

async function findUpdate(): Promise<Update | null> {
  const { available, version, notes, error } = await invokeUpdaterCheck()
  // Must come before the general case, which would turn it into an ordinary error and keep the
  // checks going.
  if (error === 'no_release_key') throw new NoReleaseKeyError()
  if (error) throw new Error(error)
  // An available update without a version counts as none, since the offer has to name one.
  return available && version ? { version, notes } : null
}

/** The user may have asked for updates in the middle of their work. */
const mayInstall = async () => mayEndWork('update', (await isAppBusy()) ? 'update.busy' : null)

async function install() {
  try {
    await invokeUpdaterDownloadAndInstall()
  } catch (cause) {
    // Names the command in the logged message and keeps the original error as its cause.
    throw new NativeCommandError({ command: 'updater:downloadAndInstall', cause })
  }
}

const updates = setup({
  types: { context: {} as UpdateContext, events: {} as UpdateEvent },
  actors: {
    findUpdate: fromPromise(findUpdate),
    isAppBusy: fromPromise(isAppBusy),
    mayInstall: fromPromise(mayInstall),
    install: fromPromise(install),
    downloadProgress: listenIpc('updater:download_progress', (download) => ({
      type: 'DOWNLOAD_PROGRESS',
      download,
    })),
    installError: listenIpc('updater:install-error', () => ({ type: 'INSTALL_FAILED' })),
  },
  guards: {
    // False after a check that failed or found nothing, as both store null.
    hasFound: ({ context }) => context.found !== null,
  },
  actions: {
    keepFound: assign((_, found: Update | null) => ({ found })),
    /** Of a check that the user wanted, and that found nothing to offer. */
    conclude: assign((_, outcome: UpdateContext['outcome']) => ({
      outcome,
      found: null,
      offered: null,
    })),
    // Reads `found`, not `offered`: the OFFER raised beside it is handled only after this
    // transition's actions.
    notifyUnlessSeen: ({ context }) => {
      if (isUserActive()) return
      const body = i18n.t('update.notifyBody', { version: context.found?.version })
      inBackground(invokeNotifyShow(i18n.t('update.notifyTitle'), body))
    },
  },
})

/**
 * The interval begins when a check has ended, so two quiet checks never overlap. QUIETLY_FOUND is
 * raised even when nothing was found; the dialog region filters that with `hasFound`. Other errors
 * just clear `found` and wait for the next round.
 */
const quietCheck = updates.createStateConfig({
  initial: 'running',
  states: {
    running: {
      invoke: {
        src: 'findUpdate',
        onDone: {
          target: 'waiting',
          actions: [
            { type: 'keepFound', params: ({ event }) => event.output },
            raise({ type: 'QUIETLY_FOUND' }),
          ],
        },
        onError: [
          {
            // Leaves `watching` altogether, which ends the timer and the other two regions.
            guard: ({ event }) => event.error instanceof NoReleaseKeyError,
            target: '#updates.unofficial',
          },
          { target: 'waiting', actions: { type: 'keepFound', params: null } },
        ],
      },
    },
    waiting: { after: { [UPDATE_CHECK_INTERVAL_MS]: 'running' } },
  },
})

/**
 * A second CHECK during a running one is ignored. Unlike the quiet check, this one reports
 * failures and empty results through `outcome`.
 */
const manualCheck = updates.createStateConfig({
  initial: 'idle',
  states: {
    idle: { on: { CHECK: 'running' } },
    running: {
      tags: 'checking',
      invoke: {
        src: 'findUpdate',
        onDone: [
          {
            // `found` has to be stored by the time OFFER is handled, because the dialog region
            // copies it into `offered`.
            guard: ({ event }) => event.output !== null,
            target: 'idle',
            actions: [
              { type: 'keepFound', params: ({ event }) => event.output },
              raise({ type: 'OFFER' }),
            ],
          },
          { target: 'idle', actions: { type: 'conclude', params: 'up-to-date' } },
        ],
        onError: { target: 'idle', actions: { type: 'conclude', params: 'error' } },
      },
      // The quiet check was faster.
      on: { OFFER: 'idle' },
    },
  },
})

/**
 * OFFER is handled for the whole region, so a check the user asked for opens the dialog even
 * during a snooze and without the busy question. A quiet find counts only while closed; when open
 * or snoozed it just updates `found`.
 */
const dialog = updates.createStateConfig({
  initial: 'closed',
  on: {
    OFFER: {
      target: '.open',
      actions: assign(({ context }) => ({ offered: context.found, outcome: 'available' })),
    },
    REOPEN: { guard: ({ context }) => context.offered !== null, target: '.open' },
  },
  states: {
    closed: { on: { QUIETLY_FOUND: { guard: 'hasFound', target: 'askingWhetherBusy' } } },
    askingWhetherBusy: {
      invoke: {
        src: 'isAppBusy',
        onDone: [
          {
            // `found` is tested again because another check may have cleared it while the busy
            // question was open. The raised OFFER then moves the region on to `open`.
            guard: ({ context, event: { output: isBusy } }) => !isBusy && context.found !== null,
            actions: [raise({ type: 'OFFER' }), 'notifyUnlessSeen'],
          },
          // The next quiet check tries again.
          { target: 'closed' },
        ],
      },
    },
    open: {
      tags: 'open',
      initial: 'offering',
      on: { LATER: 'snoozed', INSTALL: '.asking' },
      states: {
        offering: {},
        asking: {
          invoke: {
            src: 'mayInstall',
            onDone: [
              { guard: ({ event }) => event.output, target: '#updates.installing' },
              { target: 'offering' },
            ],
          },
        },
      },
    },
    snoozed: {
      after: {
        [UPDATE_SNOOZE_MS]: [
          { guard: 'hasFound', target: 'askingWhetherBusy' },
          { target: 'closed' },
        ],
      },
    },
  },
})

/** Looks for updates, offers them while nothing runs that they would interrupt, and installs them. */
export const updateMachine = updates.createMachine({
  id: 'updates',
  context: { found: null, offered: null, outcome: 'idle', download: null },
  initial: isAutoUpdateEnabled ? 'watching' : 'off',
  states: {
    off: {},
    /** The first check has told that this copy can't install any. */
    unofficial: {},

    watching: {
      type: 'parallel',
      states: { quietCheck, manualCheck, dialog },
    },

    /** Ends with the application, unless it fails. Whatever was being checked is dropped. */
    installing: {
      tags: 'open',
      entry: assign({ outcome: 'available', download: null }),
      invoke: [
        {
          src: 'install',
          onError: {
            actions: [
              ({ event }) => logError(String(event.error)),
              raise({ type: 'INSTALL_FAILED' }),
            ],
          },
        },
        { src: 'downloadProgress' },
        { src: 'installError' },
      ],
      on: {
        DOWNLOAD_PROGRESS: { actions: assign(({ event }) => ({ download: event.download })) },
        INSTALL_FAILED: {
          target: 'watching.dialog.open',
          actions: assign({ outcome: 'error' }),
        },
      },
    },
  },
})
