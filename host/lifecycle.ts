/*
 * Handles what reaches the host from outside the page: links of the application's own scheme,
 * failures nobody caught, and clicks on the tray icon. The window, the desktop and the way to quit
 * are all handed in, so the one thing remembered here is whether the tray's question is open.
 * Quitting from the tray passes one question, or two if the last changes are not saved, before the
 * given `quit` runs.
 */
import { join } from 'node:path'
import type { DriveCallback } from '../common/drive'
import { LINK_SCHEME, PRODUCT_NAME } from '../common/product'
import { log } from './lib/log'
import { isTransientNetworkError } from './lib/networkError'
import type { AppWindow, Desktop, Shell } from './shell/Shell'

const LINK_START = `${LINK_SCHEME}://`

export const findLink = (args: string[]) => args.find((arg) => arg.startsWith(LINK_START))

/** Brings the window forward, and tells the page how a Google Drive flow in the browser ended. */
export async function handleDeepLink(window: AppWindow, url: string) {
  if (!url.startsWith(LINK_START)) return
  log.info(`[main] deep link received: ${url.split('?')[0]}`) // the rest may be a secret
  // Every link of the scheme brings the window forward; just those that go on with `drive` also
  // send the page a message, after the window is shown.
  await window.show()
  if (url.startsWith(`${LINK_START}drive`)) window.send('drive:callback', driveCallback(url))
}

function driveCallback(url: string): DriveCallback {
  // A link that ends in `drive?drive=ok&picked=a,,b#x` gives the status `ok` and the ids `a` and
  // `b`. Without a query the status is `failed` and the list is empty.
  const query = new URLSearchParams(url.split('?')[1]?.split('#')[0])
  return {
    status: query.get('drive') ?? 'failed',
    pickedFileIds: (query.get('picked') ?? '').split(',').filter((id) => id !== ''),
  }
}

/** An uncaught failure is logged and never ends the application. */
export function handleProcessError(
  window: AppWindow,
  kind: 'uncaughtException' | 'unhandledRejection',
  error: unknown,
) {
  if (isTransientNetworkError(error)) {
    log.warn(`[main] swallowed transient network ${kind}`, error)
    window.send('updater:install-error', 'network')
  } else {
    log.error(`[main] ${kind}`, error)
  }
}

/** Here nobody knows yet which language the user has chosen, so they read both. */
const TEXTS = {
  open: `Mở ${PRODUCT_NAME} · Open`,
  quit: 'Thoát ứng dụng · Quit',
  mayStop: {
    title: 'Thoát hẳn ứng dụng? · Quit?',
    detail:
      'Mọi tiến trình đang chạy (đăng/tải video TikTok, tạo video) sẽ bị dừng. Bạn có chắc muốn thoát?\n\n' +
      'All that is running (posting or downloading TikTok videos, making videos) will stop. Do you want to quit?',
  },
  mayLose: {
    title: 'Chưa lưu được thay đổi mới nhất · Not saved',
    detail:
      'Có thể ổ đĩa đã đầy hoặc đã bị rút ra. Nếu thoát bây giờ, bạn sẽ mất những thay đổi đó.\n\n' +
      'What you did last could not be saved: the drive may be full or unplugged. If you quit now, it is lost.',
  },
  buttons: ['Thoát · Quit', 'Huỷ · Cancel'],
}

export function createTray({ window, desktop }: Shell, assetsFolder: string, quit: () => void) {
  const open = () => window.show()
  let isAsking = false
  async function askToQuit() {
    if (isAsking) return window.showQuestion()
    isAsking = true
    // The flag is also cleared when asking fails, or the menu item could never ask again.
    await quitFromTray(window, desktop, quit).finally(() => {
      isAsking = false
    })
  }
  return desktop.showTray({
    icon: join(assetsFolder, 'icon.png'),
    tooltip: PRODUCT_NAME,
    menu: [{ label: TEXTS.open, onClick: open }, null, { label: TEXTS.quit, onClick: askToQuit }],
    onClick: open,
  })
}

async function quitFromTray(window: AppWindow, desktop: Desktop, quit: () => void) {
  const isSure = async ({ title, detail }: { title: string; detail: string }) => {
    const { buttons } = TEXTS
    // Index 1 is "Cancel", both as default and as cancel button, so quitting takes the deliberate
    // choice of index 0.
    const box = { title, message: title, detail, buttons, defaultButton: 1, cancelButton: 1 }
    return (await desktop.messageBox(box)) === 0
  }
  if (!(await isSure(TEXTS.mayStop))) return
  // Saving is asked about after the first yes, and the second question comes only if `isSaved`
  // answers false.
  if ((await window.isSaved()) || (await isSure(TEXTS.mayLose))) quit()
}
