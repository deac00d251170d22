import type { Desktop } from '../Shell'
import { createDialogs, type DialogPage } from './dialogs/createDialogs'
import { keepAwake } from './keepAwake'
import { openInSystem, reveal } from './openInSystem'
import { createPrograms } from './programs'
import { createProtectedKey } from './protectedKey'
import { registerScheme } from './registerScheme'
import { createSecrets } from './secrets'
import { showTray } from './tray'

export function createDesktop(options: {
  appDataDir: string
  /** False where nobody would see a dialog or a tray of the platform. */
  display: boolean
  /** What the page itself can show. */
  page: DialogPage & Pick<Desktop, 'notify' | 'openUrl'>
  /** What a link of the application's scheme starts, the link being added at the end. */
  launchCommand: string[]
}): Desktop {
  const { appDataDir, display, page, launchCommand } = options
  const programs = createPrograms()
  const dialogs = createDialogs(display ? programs : null, page)
  return {
    openDialog: (dialog) => dialogs.openDialog(dialog),
    saveDialog: (dialog) => dialogs.saveDialog(dialog),
    messageBox: (box) => dialogs.messageBox(box),
    notify: page.notify, // the browser hands it to the platform
    async openUrl(url, browser) {
      // Browsers don't start for root, and what the platform starts them with doesn't say so.
      if (!display || process.getuid?.() === 0) return page.openUrl(url)
      await openInSystem(url, browser).catch((error) => {
        if (browser) throw error // there may be another one
        return page.openUrl(url)
      })
    },
    openFolder: openInSystem,
    reveal: (path) => reveal(programs, path),
    async trash(path) {
      const { default: trash } = await import('trash')
      await trash(path, { glob: false }) // a name such as "a[1]*.mp4" is no pattern
    },
    keepAwake: () => keepAwake(programs),
    showTray: async (tray) => display && showTray(programs, tray),
    registerScheme: async (scheme) => {
      if (display) await registerScheme(programs, scheme, launchCommand)
    },
    secrets: createSecrets(appDataDir, createProtectedKey(programs, appDataDir)),
    dispose: () => programs.dispose(),
  }
}
