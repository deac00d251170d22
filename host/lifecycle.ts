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
  await window.show()
  if (url.startsWith(`${LINK_START}drive`)) window.send('drive:callback', driveCallback(url))
}

function driveCallback(url: string): DriveCallback {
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

export function createTray({ window, desktop }: Shell, assetsFolder: string, quit: () => void) {
  const open = () => window.show()
  return desktop.showTray({
    icon: join(assetsFolder, 'icon.png'),
    tooltip: PRODUCT_NAME,
    menu: [
      { label: `Mở ${PRODUCT_NAME}`, onClick: open },
      null,
      { label: 'Thoát ứng dụng', onClick: () => quitFromTray(window, desktop, quit) },
    ],
    onClick: open,
  })
}

async function quitFromTray(window: AppWindow, desktop: Desktop, quit: () => void) {
  const isSure = async (title: string, detail: string) => {
    const buttons = ['Thoát', 'Huỷ']
    const box = { title, message: title, detail, buttons, defaultButton: 1, cancelButton: 1 }
    return (await desktop.messageBox(box)) === 0
  }
  const mayStop = await isSure(
    'Thoát hẳn ứng dụng?',
    'Mọi tiến trình đang chạy (đăng/tải video TikTok, tạo video) sẽ bị dừng. Bạn có chắc muốn thoát?',
  )
  if (!mayStop) return
  const mayLose =
    (await window.isSaved()) ||
    (await isSure(
      'Chưa lưu được thay đổi mới nhất',
      'Có thể ổ đĩa đã đầy hoặc đã bị rút ra. Nếu thoát bây giờ, bạn sẽ mất những thay đổi đó.',
    ))
  if (mayLose) quit()
}
