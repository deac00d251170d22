/*
 * Builds the table that answers a page's desktop requests, one function for each channel name. The
 * rows close over a single `host`: some call its window or shell directly, while others hand work
 * to `runForPage`, so that a page asking about a folder on a silent drive gets an error instead of
 * waiting forever. Dialogs, updates, web addresses and push messages are passed on to the modules
 * beside this one.
 */
import { readdir, stat } from 'node:fs/promises'
import { hostname } from 'node:os'
import { dirname } from 'node:path'
import { version } from '../../../package.json'
import { exists, makeFolder } from '../../lib/files'
import { captureRendererError, telemetryInfo } from '../../lib/telemetry/telemetry'
import { setRemoteTelemetryConfig } from '../../lib/telemetry/telemetryConfigCache'
import { atFile, inFolder } from '../../lib/whileAnswering'
import { TaskState } from '../../services/TaskState'
import { userFolder } from '../../shell/userFolders'
import type { Host, Rows } from '../room'
import { openDialog } from './dialogs'
import { registerPushHandlers } from './push'
import { checkForUpdate, updateOnce } from './updater'
import { openUrl, openUrlInChrome } from './webAddress'

const SESSION_TOKEN = 'session-token'

/**
 * `updateOnce(host)` is called while the table is built, not on each request, because the function
 * it returns remembers the running install. Two tables for one host would therefore no longer
 * share an install.
 */
export function desktopRows(host: Host) {
  const { window, desktop, runForPage, isPackaged } = host
  const { appDataDir } = host.folders
  return {
    // Window and application
    ping: () => 'pong',
    'win:show': () => window.show(),
    'win:minimize': () => window.hide(),
    'win:maximize': () => window.toggleMaximize(),
    'win:close': () => window.hide(),
    'win:isMaximized': () => window.isMaximized(),
    'app:quit': () => void host.quit(),
    'app:isBusy': () => runForPage(TaskState.useSync((tasks) => tasks.hasActiveTasks())),
    'app:isPackaged': () => isPackaged,
    'app:getDocumentsPath': () => userFolder('Documents'),
    'app:getVersion': () => version,
    'app:getDeviceName': () => hostname(),
    'app:getTelemetryInfo': () => telemetryInfo(version),
    'notify:show': ({ title, body }) => desktop.notify(title, body, () => window.show()),
    'updater:check': () => checkForUpdate(host),
    'updater:downloadAndInstall': updateOnce(host),

    // Dialogs, other programs and files
    'dialog:open': (options) => openDialog(desktop, appDataDir, options),
    'dialog:save': async (options) => {
      // For `/a/editor-videos/x.mp4` this is `/a/editor-videos`. An empty or absent path skips the
      // step, and a failure to make the folder is dropped, so the dialog opens in either case.
      const folder = options.defaultPath && dirname(options.defaultPath)
      // A dialog can't begin in a folder that isn't there yet.
      if (folder) await runForPage(inFolder(folder, () => makeFolder(folder))).catch(() => {})
      return desktop.saveDialog(options)
    },
    'shell:reveal': (path) => desktop.reveal(path),
    'shell:openFolder': async (path) => {
      // Neither failure ends the request: a folder that can't be made may still open, and one that
      // doesn't open is revealed instead. Only a failing `reveal` reaches the page.
      await makeFolder(path).catch(() => {})
      await desktop.openFolder(path).catch(() => desktop.reveal(path))
    },
    'shell:openUrl': (url) => openUrl(desktop, url),
    'shell:openUrlInChrome': (url) => openUrlInChrome(desktop, url),
    'fs:stat': (path) =>
      runForPage(
        atFile(path, async () => {
          // A path that can't be read rejects here, whereas `fs:readdir` answers with an empty
          // list.
          const found = await stat(path)
          return { size: found.size, mtime: found.mtimeMs, isDirectory: found.isDirectory() }
        }),
      ),
    'fs:exists': (path) => runForPage(inFolder(path, () => exists(path))),
    'fs:readdir': (path) => runForPage(inFolder(path, () => readdir(path).catch(() => []))),
    'fs:trash': async (path) => {
      // A path that is already gone counts as done.
      if (await exists(path)) await desktop.trash(path)
    },

    // Telemetry, push messages and the session token
    'analytics:set_remote_config': (config) => setRemoteTelemetryConfig(appDataDir, config),
    'telemetry:error': (report) => void captureRendererError(report),
    ...registerPushHandlers(host),
    'secrets:load': () => desktop.secrets.read(SESSION_TOKEN),
    'secrets:save': (token) => desktop.secrets.write(SESSION_TOKEN, token),
    'secrets:clear': () => desktop.secrets.remove(SESSION_TOKEN),
  } satisfies Rows<'desktop'>
}
