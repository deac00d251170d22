import { Effect, Exit } from 'effect'
import { WorkerThread } from '../services/WorkerThread'
import type { HiddenPage, HiddenPages } from '../shell/Shell'

export interface OverlayCapture {
  /** The template's settings: base64 of their JSON, or nothing for its defaults. */
  cfg: string
  /** Which part of the template to draw, such as "band" or "layer-2". */
  state: string
  width: number
  height: number
  template: string
}

/** The page asks for nothing but its own files, so what takes longer never ends. */
const LONGEST_DRAWING = '8 seconds'

const MOST_PICTURES = 10
const WAIT_FOR_NEXT_PICTURE = '120 millis'

/** Asked within the page, where a question costs nothing. */
const UNTIL_READY = `new Promise((resolve) => {
  const look = () => window.__OVERLAY_READY__ === true ? resolve() : setTimeout(look, 10)
  look()
})`

const NEXT_FRAMES = 'new Promise((r) => requestAnimationFrame(() => requestAnimationFrame(r)))'

/** The page draws in one frame as large as itself, which stays empty when there is nothing to draw. */
const HAS_DRAWN = `document.querySelector('#root > * > *') !== null`

const attempt = <A>(work: () => Promise<A>) =>
  Effect.tryPromise({ try: work, catch: (thrown) => thrown as Error })

/**
 * Draws a part of a title in a frame of this size, and cuts it out. `blank` says that the template draws
 * nothing there, which only the caller can judge.
 */
export const captureOverlayPng = (
  pages: HiddenPages,
  { cfg, state, width, height, template }: OverlayCapture,
) => {
  const query = `state=${state}&w=${width}&h=${height}&template=${encodeURIComponent(template)}`
  return Effect.acquireUseRelease(
    attempt(() => pages.open(`/overlay-capture.html?${query}`, { width, height })),
    (page) => draw(page, cfg),
    (page, end) =>
      // One that was left halfway might still draw what it was told before.
      Exit.isSuccess(end) ? Effect.sync(() => page.putBack()) : Effect.promise(() => page.close()),
  )
}

const draw = Effect.fnUntraced(function* (page: HiddenPage, cfg: string) {
  yield* attempt(() => page.evaluate(`window.__OVERLAY_CFG__ = ${JSON.stringify(cfg)}`))
  yield* attempt(() => page.evaluate(UNTIL_READY)).pipe(
    Effect.mapError(() => new Error('overlay capture window closed before ready')),
    Effect.timeoutOrElse({
      duration: LONGEST_DRAWING,
      orElse: () => Effect.fail(new Error('overlay capture timed out waiting for render')),
    }),
  )
  const thread = yield* WorkerThread
  for (let pictures = 1; ; pictures++) {
    const drawn = yield* thread.run('cutOut', yield* attempt(() => page.takePicture()))
    if (!drawn.blank || pictures === MOST_PICTURES) return drawn
    if (!(yield* attempt(() => page.evaluate(HAS_DRAWN)))) return drawn
    yield* attempt(() => page.evaluate(NEXT_FRAMES))
    yield* Effect.sleep(WAIT_FOR_NEXT_PICTURE)
  }
})
