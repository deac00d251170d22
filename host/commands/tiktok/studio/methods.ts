/*
 * Answers the calls of the protocol by handing them to the functions that drive the browser.
 * `launch` has to be called before whatever needs that browser, or the call fails with
 * `TikTokBrowserClosed`. `confirm_post` and `cancel` work on a promise and a signal made at the
 * start, so they reach an upload whether they come before or during it.
 */
import { parse } from 'node:path'
import { TikTokError } from '../errors'
import { findChrome } from '../findChrome'
import type { SidecarEvent, SidecarMethods } from '../protocol'
import { login, logout, showPosts, verify } from './account'
import { type Chrome, openChrome } from './chrome'
import { postVideo } from './postVideo'

type Answers = {
  [Method in keyof SidecarMethods]: (
    ...params: Parameters<SidecarMethods[Method]>
  ) => ReturnType<SidecarMethods[Method]> | Promise<ReturnType<SidecarMethods[Method]>>
}

/** What a sidecar answers. It opens one browser, and posts one video at most. */
export function sidecarMethods(tell: (event: SidecarEvent) => void): Answers {
  // The promise is kept, not its result, so that a call made during the launch waits for it.
  let opening: Promise<Chrome> | undefined
  const chrome = () => opening ?? Promise.reject(new TikTokError('TikTokBrowserClosed'))

  const cancelling = new AbortController()
  const { signal } = cancelling
  let press = () => {}
  // Whichever comes first settles this: a confirmation after a cancel changes nothing.
  const mayPress = new Promise<void>((resolve, reject) => {
    press = resolve
    signal.addEventListener('abort', () => reject(signal.reason))
  })
  mayPress.catch(() => {}) // nobody may be waiting yet

  return {
    resolve_chrome({ chromePath }) {
      const path = findChrome(chromePath) ?? null
      return { ready: path !== null, path, channel: path && parse(path).name }
    },
    async launch(params) {
      opening = openChrome(params, () => tell({ event: 'close' }))
      return { pid: (await opening).pid }
    },
    login: async (params) => login(await chrome(), params?.language),
    show_posts: async ({ language }) => showPosts(await chrome(), language),
    verify: async () => verify(await chrome()),
    logout: async () => logout(await chrome()),
    upload: async (params) => postVideo(await chrome(), params, { tell, mayPress, signal }),
    come_forward: async () => (await chrome()).comeForward(),
    confirm_post: () => press(),
    cancel: () => cancelling.abort(new TikTokError('TikTokAborted')),
    async close() {
      // Waits for a launch under way, and does nothing where none was made or it failed.
      await (await opening?.catch(() => {}))?.close()
    },
  }
}
