/*
 * Starts the application and takes it down again. The start goes in order: environment and command
 * line, the check for a running instance, the online service, folders and runtime, window and
 * desktop, and at last the request handlers, the page and the tray. The `quitting` signal joins
 * both halves: `quit` aborts it once, while the window's `mayClose` reads it and the request
 * handlers are given it. The caller gets the window, `quit`, and `end`, a promise that resolves
 * with the quit options after the last step of the shutdown.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { LINK_SCHEME } from '../common/product'
import { argumentsForLinks, parseCommandLine } from './commandLine'
import type { QuitOptions } from './commands/room'
import { registerIpcHandlers } from './ipc/registerIpcHandlers'
import { afterLastResize, eventSender } from './ipc/throttles'
import { setReleaseHost } from './lib/assets/assetManifest'
import { clearPartialDownloads } from './lib/assets/assets'
import { assetsDir } from './lib/assets/assetsPath'
import { lastWritesDone } from './lib/atomicFile'
import { loadDotEnv } from './lib/dotEnv'
import { filesAtRest, LONGEST_FILE_WORK_MS } from './lib/filesAtRest'
import { log, startLog } from './lib/log'
import { clearLeftScratch } from './lib/scratch'
import { prepareTelemetry } from './lib/telemetry/prepareTelemetry'
import { startTelemetry } from './lib/telemetry/telemetry'
import { clearUpdates } from './lib/updates/clearUpdates'
import { createTray, findLink, handleDeepLink, handleProcessError } from './lifecycle'
import { findService, type ServiceProgram } from './onlineService'
import { makeRuntime } from './runtime'
import { TaskState } from './services/TaskState'
import { createDesktop } from './shell/desktop/createDesktop'
import { requireBrowser } from './shell/findBrowser'
import { HiddenBrowser } from './shell/HiddenBrowser'
import type { Handler } from './shell/LoopbackServer'
import { hasDisplay, PageWindow } from './shell/PageWindow'
import { pageFiles } from './shell/pageFiles'
import { prepareEnvironment } from './shell/prepareEnvironment'
import type { Desktop } from './shell/Shell'
import { becomeOnlyInstance } from './shell/singleInstance'
import { userFolder } from './shell/userFolders'

export { filesAtRest } from './lib/filesAtRest'
export { findBrowser } from './shell/findBrowser'

interface Start {
  /** The folder that holds `dist`, `assets` and `resources`. */
  rootDir: string
  /** The folder whose `scripts/start.cjs` was started; another one when this is an update of it. */
  startedDir?: string
  /** The program that starts an installed copy, without a terminal. */
  starter?: string
  /** The command line, without the program's own name. */
  args: string[]
  /** Answers for the online service, unless the command line names another one. */
  service: ServiceProgram
  /** Serves the page while developing; else the built page is served. */
  page?: Handler
  /** Takes the place of the platform's dialogs, tray and so on. */
  desktop?: Desktop
}

/** At the end, a request may wait for what never comes, such as a click. */
const LONGEST_LAST_REQUEST_MS = 3000

/** Starts the application; null when one that runs already has taken over the command line. */
export async function startHost({
  rootDir,
  startedDir = rootDir,
  starter,
  args,
  service: program,
  page,
  desktop: givenDesktop,
}: Start) {
  // Comes first because later steps read their settings from `process.env`.
  loadDotEnv()
  await prepareEnvironment()
  startTelemetry()

  const options = parseCommandLine(args)
  const { appDataDir, headless, devtoolsPort } = options
  const logFile = startLog(join(appDataDir, 'logs'))
  log.info('[main] boot', { platform: process.platform, logFile })

  const instance = await becomeOnlyInstance(appDataDir, args)
  // A second start must leave here, before it clears partial downloads or starts a service in a
  // folder that the running instance uses.
  if (!instance) return null
  if (!headless && hasDisplay()) requireBrowser()

  const resourcesDir = join(rootDir, 'resources')
  const service = await findService(program, options.service, {
    resourcesDir,
    publishedDir: join(startedDir, 'resources'), // an update has no releases of its own
    appDataDir,
  })
  // With `||` an empty variable counts as unset, so the service's own address is used. The three
  // overrides below treat empty the same way.
  setReleaseHost(process.env.QUORVANE_RELEASES || service.releases)
  const googleHost = process.env.QUORVANE_GOOGLE_API
  const google = googleHost ? async () => ({ host: googleHost }) : service.google
  const storeHost = process.env.QUORVANE_VOICE_STORE
  const voiceStore = storeHost ? async () => ({ host: storeHost }) : service.voiceStore
  const tiktokAddress = process.env.QUORVANE_TIKTOK
  const tiktokSite = tiktokAddress ? async () => tiktokAddress : service.tiktokSite

  const folders = {
    resourcesDir,
    appDataDir,
    downloadDir: await userFolder('Downloads'),
    assetsDir: assetsDir(appDataDir),
  }
  // Awaited before the runtime and the handlers exist, so no download of this run can be under way
  // while leftovers are removed.
  await clearPartialDownloads(folders.assetsDir)
  const runtime = makeRuntime(folders)

  const quitting = new AbortController()
  // A page handler is given while developing, so its absence marks the built application.
  const isPackaged = page === undefined
  const window = new PageWindow({
    appDataDir,
    page: page ?? pageFiles(join(rootDir, 'dist/ui')),
    bridgeScript: readFileSync(join(rootDir, 'dist/host/bridge.js'), 'utf8'),
    serviceAddress: service.address,
    hasOwnService: options.service === undefined,
    isPackaged,
    headless,
    devtoolsPort,
    // Answers false until `quit` has aborted the signal, so the signal must be aborted before the
    // window is destroyed.
    mayClose: () => quitting.signal.aborted,
    // `window` is read when a link arrives, not while the constructor runs, where the constant has
    // no value yet.
    onLink: (link) => handleDeepLink(window, link),
  })
  const display = !headless && hasDisplay()
  const desktop =
    givenDesktop ??
    createDesktop({
      appDataDir,
      display,
      page: window.shownInPage,
      launchCommand: [
        ...(starter ? [starter] : [process.execPath, join(startedDir, 'scripts/start.cjs')]),
        ...argumentsForLinks(options),
      ],
    })
  const hiddenPages = new HiddenBrowser(appDataDir, () => window.origin)
  // Replaces the desktop's own `openUrl` in `shell`, so what is opened through it first gets the
  // address the service wants the browser to use. The call inside goes to the unwrapped `desktop`,
  // not back to this function.
  const openUrl: Desktop['openUrl'] = async (url, ...browser) =>
    desktop.openUrl(await service.addressForUser(url), ...browser)
  const shell = { window, desktop: { ...desktop, openUrl }, hiddenPages }

  // A second start hands its arguments to this instance: a link among them is followed, and
  // without one the window just comes forward.
  instance.onSecondStart = (otherArgs) => {
    const link = findLink(otherArgs)
    if (link) handleDeepLink(window, link)
    else window.show()
  }

  const onUncaught = (error: unknown) => handleProcessError(window, 'uncaughtException', error)
  const onUnhandled = (error: unknown) => handleProcessError(window, 'unhandledRejection', error)
  process.on('uncaughtException', onUncaught).on('unhandledRejection', onUnhandled)

  let ended = (_options: QuitOptions) => {}
  // The promise runs its function at once, so `ended` is already the real resolver before `quit`
  // can be called.
  const end = new Promise<QuitOptions>((resolve) => {
    ended = resolve
  })
  const quit = async (options: QuitOptions = {}) => {
    // The signal is also the guard against quitting twice. A second call returns at once and does
    // not wait for the first; whoever needs the real end awaits `end`.
    if (quitting.signal.aborted) return
    quitting.abort()
    // From here on another start is no longer answered with a window that is going away.
    instance.onSecondStart = null
    log.info('[main] quitting')
    await window.destroy() // first, or the page would take cancelled work for failed
    runtime.runSync(TaskState.useSync((tasks) => tasks.cancelAll()))
    // What the user did last is still written, however slow the disk is.
    const lastFileWork = setTimeout(LONGEST_LAST_REQUEST_MS).then(lastWritesDone).then(filesAtRest)
    // Goes on as soon as the requests have settled. If one hangs, it goes on after 3000 ms and
    // then the remaining writes and file work. `requests` is assigned further down, so `quit` must
    // not be called before the handlers are registered.
    await Promise.race([requests.settled(), lastFileWork])
    // Disposing may hang too, so it gets a limit of its own. `ref: false` keeps this timer from
    // holding the process open when disposing wins.
    await Promise.race([runtime.dispose(), setTimeout(LONGEST_FILE_WORK_MS, null, { ref: false })])
    await hiddenPages.stop()
    await desktop.dispose()
    await service.stop()
    // Stopping the service can leave new writes in the queue, since its state is saved through the
    // same one. The instance is closed after they are done.
    await lastWritesDone()
    instance.close()
    // The handlers stay until here so that a failure during the shutdown is still logged and does
    // not end the process halfway.
    process.off('uncaughtException', onUncaught).off('unhandledRejection', onUnhandled)
    ended(options)
  }

  await prepareTelemetry(appDataDir, isPackaged)
  window.onResized(afterLastResize(() => window.send('win:resized', undefined)))
  const { runPromise: runToEnd } = runtime
  const sender = eventSender(window)
  const updatesDir = join(startedDir, 'dist/updates')
  const requests = registerIpcHandlers({
    ...shell,
    runToEnd,
    folders,
    google,
    voiceStore,
    tiktokSite,
    display,
    updatesDir,
    isPackaged,
    isInstalled: starter !== undefined,
    quit,
    sender,
    quitting: quitting.signal,
    pushAddress: process.env.QUORVANE_PUSH || service.address,
  })
  // The page starts after its handlers are registered, because `requests.answer` is what replies
  // to it.
  await window.start(requests.answer)
  desktop.registerScheme(LINK_SCHEME)
  // These four clean-ups are not awaited, so a slow disk does not delay the tray or the return to
  // the caller.
  void clearLeftScratch()
  void clearLeftScratch(appDataDir)
  void clearLeftScratch(folders.assetsDir)
  void clearUpdates(updatesDir, rootDir)
  createTray(shell, join(rootDir, 'assets'), quit)

  return { window, quit, end }
}
