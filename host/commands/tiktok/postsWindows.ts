import type { ChannelArgs } from '../../../common/channels'
import type { BrowserOptions } from './browser'
import type { Sidecar } from './sidecar'

interface PostsWindow {
  /** Undefined while the window waits for its account. */
  sidecar?: Sidecar
  answer?: Promise<void>
}

/** Shows users the posts of their accounts on TikTok, each account in one window. */
export function makePostsWindows(
  inBrowser: (
    options: BrowserOptions,
    question: (sidecar: Sidecar) => Promise<void>,
  ) => Promise<void>,
) {
  /** By the folder of the account. */
  const windows = new Map<string, PostsWindow>()

  /** Answers when the window has gone. */
  return ({ language, ...profile }: ChannelArgs<'tiktok:profile_show_posts'>[0]) => {
    const { userDataDir } = profile
    const show = (sidecar: Sidecar) => sidecar.call('show_posts', { language })
    const open = windows.get(userDataDir)
    if (open) {
      if (open.sidecar) show(open.sidecar).catch(() => {}) // the first request tells it
      return open.answer
    }

    const window: PostsWindow = {}
    const forget = () => {
      if (windows.get(userDataDir) === window) windows.delete(userDataDir)
    }
    windows.set(userDataDir, window)
    window.answer = inBrowser({ ...profile, invisible: false, waits: true }, (sidecar) => {
      window.sidecar = sidecar
      return show(sidecar).finally(forget) // its browser takes a moment longer to end
    }).finally(forget)
    return window.answer
  }
}
