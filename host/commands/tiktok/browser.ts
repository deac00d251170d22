import { Effect } from 'effect'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import type { TikTokProxy, TikTokRuntimeStatus } from '../../../common/tiktok'
import { builtProgram } from '../../lib/builtProgram'
import { tryIo } from '../../lib/tryIo'
import type { Host } from '../room'
import { chosenChrome } from './findChrome'
import { makeForUser, type ProfileFolders } from './profileFolders'
import { type Sidecar, startSidecar } from './sidecar'
import { isStandIn } from './siteAnswers'

/** Far from any screen. */
const OUT_OF_SIGHT = { x: -32000, y: -32000 }

const LONGEST_CHECK = '15 seconds'

/** When the application ends, TikTok may still answer to a post that was just made. */
const LONGEST_LAST_ANSWER_MS = 2500

const { TIKTOK_DEBUG_SHOW_WINDOW = '' } = process.env
const hidesWindows = !['1', 'true'].includes(TIKTOK_DEBUG_SHOW_WINDOW)

export interface BrowserOptions {
  userDataDir: string
  proxy: TikTokProxy | null
  /** The user must not notice the window, unless TikTok asks for a person. */
  invisible: boolean
  /** Whoever has the account's folder ends first. Without this, it fails. */
  waits?: boolean
}

export type Browsers = ReturnType<typeof makeBrowsers>

/** Opens the browsers of accounts, each with a sidecar of its own. */
export function makeBrowsers(
  { tiktokSite, display, quitting }: Pick<Host, 'tiktokSite' | 'display' | 'quitting'>,
  folders: ProfileFolders,
) {
  const running = new Set<Sidecar>()
  const killAll = () => {
    for (const { kill } of running) kill()
  }
  quitting.addEventListener('abort', () => setTimeout(killAll, LONGEST_LAST_ANSWER_MS).unref())

  const start = Effect.gen(function* () {
    const site = yield* Effect.promise(tiktokSite)
    const env = site === null ? {} : { QUORVANE_TIKTOK: site }
    return yield* Effect.acquireRelease(
      Effect.sync(() => {
        const sidecar = startSidecar(sidecarCommand(), env)
        running.add(sidecar)
        return sidecar
      }),
      (sidecar) => Effect.promise(() => sidecar.close().finally(() => running.delete(sidecar))),
    )
  })

  return {
    /** Tells whether there is a browser that can post. */
    check: Effect.gen(function* () {
      const sidecar = yield* start
      const found = yield* ask(() => sidecar.call('resolve_chrome', { chromePath: chosenChrome() }))
      const standIn = isStandIn(yield* Effect.promise(tiktokSite))
      const { ready, path, channel: version } = found
      return {
        ready: ready === true,
        path,
        version,
        standIn,
        hasDisplay: display,
      } satisfies TikTokRuntimeStatus
    }).pipe(Effect.timeout(LONGEST_CHECK), Effect.scoped),

    /** The browser of an account closes with the scope, and is nobody else's until then. */
    open: Effect.fnUntraced(function* ({ userDataDir, proxy, invisible, waits }: BrowserOptions) {
      yield* folders.hold(userDataDir, waits)
      yield* tryIo(() => makeForUser(userDataDir))
      const sidecar = yield* start
      const isHidden = invisible && hidesWindows
      yield* ask(() =>
        sidecar.launch({
          userDataDir,
          proxy,
          headless: !display,
          invisible: isHidden,
          chromePath: chosenChrome(),
          lang: 'en-US',
          timezone: proxy?.timezone,
          windowPosition: isHidden ? OUT_OF_SIGHT : null,
        }),
      )
      return sidecar
    }),
  }
}

/**
 * Does once more what was done in a window that has been closed. The user hasn't opened it, and may take it for a
 * stray one.
 */
export const onceMoreIfClosed = <Answer, Needs>(
  work: Effect.Effect<Answer, Error, Needs>,
  isAllowed: Effect.Effect<boolean, Error> = Effect.succeed(true),
) =>
  Effect.retry(work, {
    times: 1,
    while: ({ name }) => (name === 'TikTokBrowserClosed' ? isAllowed : false),
  })

/** What the sidecar refuses fails as it is. */
export const ask = <Answer>(question: () => Promise<Answer>) =>
  Effect.tryPromise({ try: question, catch: (error) => error as Error })

/** Another one can take its place. */
function sidecarCommand() {
  const { TIKTOK_SIDECAR_CMD: command, TIKTOK_SIDECAR_ARGS = '' } = process.env
  if (!command) return { command: process.execPath, args: [builtProgram('tiktok')] }
  const args = parseJsonOrNull(TIKTOK_SIDECAR_ARGS)
  return { command, args: Array.isArray(args) ? args.map(String) : [] }
}
