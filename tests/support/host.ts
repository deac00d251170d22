import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { registerIpcHandlers } from '../../host/ipc/registerIpcHandlers'
import { eventSender } from '../../host/ipc/throttles'
import { setReleaseHost } from '../../host/lib/assets/assetManifest'
import { assetsDir } from '../../host/lib/assets/assetsPath'
import { makeRuntime } from '../../host/runtime'
import { HiddenBrowser } from '../../host/shell/HiddenBrowser'
import { LoopbackServer } from '../../host/shell/LoopbackServer'
import { pageFiles } from '../../host/shell/pageFiles'
import type { AppWindow } from '../../host/shell/Shell'
import { startReleases } from '../../service/service'
import { rootDir } from './application'
import { connectInPlaceOfPage } from './placeOfPage'
import { recordingDesktop } from './recordingDesktop'
import { removeFolder } from './removeFolder'

const shipped = join(rootDir, 'resources')

/** The host without its window, for tests that only send requests. What it downloads is always whole. */
export async function startHostAlone({ resourcesDir = shipped } = {}) {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-host-'))
  const userData = join(folder, 'user data')
  // Releases come from the shipped folder even when the host is given another resourcesDir, so
  // what that one lacks can still be downloaded.
  const releases = await startReleases({ resourcesDir: shipped, publishedDir: shipped })
  setReleaseHost(releases.address)

  const server = new LoopbackServer({
    appDataDir: userData,
    page: pageFiles(join(rootDir, 'dist/ui')),
    bridgeScript: () => '',
    contentSecurityPolicy: null,
    // The handlers are made further down, because they need the window and so this server. That
    // works as long as no request arrives before they exist; the connection in place of the page
    // is made after them.
    answer: (name, args) => requests.answer(name, args),
  })
  const port = await server.start()
  const folders = {
    resourcesDir,
    appDataDir: userData,
    assetsDir: assetsDir(userData),
    downloadDir: join(folder, 'downloads'),
  }
  const runtime = makeRuntime(folders)
  const window = windowOf(server)
  const hiddenPages = new HiddenBrowser(userData, () => `http://127.0.0.1:${port}`)
  const requests = registerIpcHandlers({
    window,
    hiddenPages,
    folders,
    isPackaged: true,
    isInstalled: false,
    desktop: recordingDesktop().desktop,
    runToEnd: runtime.runPromise,
    // These reject only when called, so requests that need none of them are unaffected.
    google: () => Promise.reject(new Error('There is no Google here.')),
    voiceStore: () => Promise.reject(new Error('There are no voices here.')),
    tiktokSite: () => Promise.reject(new Error('There is no TikTok here.')),
    display: false,
    updatesDir: join(folder, 'updates'),
    // A request to quit must not end the test process. The signal below never fires either, as
    // nothing keeps its controller.
    quit: () => {},
    quitting: new AbortController().signal,
    pushAddress: releases.address,
    sender: eventSender(window),
  })

  return {
    folder,
    userData,
    hiddenPages,
    ...(await connectInPlaceOfPage(server, port)),
    // The folder goes last, since the user data of the server and the hidden browser lies in it. A
    // step that throws keeps the later ones from running.
    async stop() {
      server.stop()
      await runtime.dispose()
      await hiddenPages.stop()
      await releases.stop()
      await removeFolder(folder)
    },
  }
}

/** Nobody sees it, but what it is sent arrives. */
const windowOf = (server: LoopbackServer): AppWindow => ({
  show: async () => {},
  showQuestion: async () => {},
  hide: async () => {},
  toggleMaximize: async () => {},
  isMaximized: async () => false,
  onResized: () => {},
  send: (event, payload) => server.send(event, payload),
  // Without a connected page this resolves to undefined instead of failing.
  ask: async (event, payload) => server.page?.call('event', event, payload),
  // A getter, so that each reading asks the server anew; a plain property would keep the value
  // from when the window was made.
  get pageGone() {
    return server.pageGone
  },
  isSaved: async () => true,
  start: async () => {},
  destroy: async () => {},
})
