/*
 * Runs the capture against a made-up page whose answers and pictures each test chooses, with the
 * real `cutOut` judging the pictures. `capture` lets fake time run out, so waits and time limits
 * cost nothing, and returns the result or the error's message together with the mocks.
 */
import { Effect, Layer } from 'effect'
import { encode } from 'fast-png'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { WorkerThread } from '../services/WorkerThread'
import type { HiddenPage } from '../shell/Shell'
import { captureOverlayPng } from './captureOverlayPng'
import { cutOut } from './cutOut'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Fills all four channels with one value: 0 gives a fully transparent picture, 255 an opaque white
 * one.
 */
const picture = (alpha: number) =>
  encode({ width: 8, height: 8, channels: 4, data: new Uint8Array(8 * 8 * 4).fill(alpha) })

/**
 * Cuts out in this thread, whatever job is named, so no worker has to start.
 */
const thread = Layer.succeed(WorkerThread, {
  run: (_name, png) => Effect.sync(() => cutOut(png as Uint8Array) as never),
})

/** Takes pictures of a page that answers like this, and tells how many it took. */
async function capture(answers: Partial<HiddenPage>) {
  const page = {
    evaluate: vi.fn(async (_script: string): Promise<unknown> => true),
    takePicture: vi.fn(async () => picture(255)),
    putBack: vi.fn(() => {}),
    close: vi.fn(async () => {}),
    ...answers,
  }
  const open = vi.fn(async () => page)
  const request = { cfg: '"</script>', state: 'layer-1', width: 8, height: 9, template: 'a&b' }
  const result = Effect.runPromise(
    captureOverlayPng({ open }, request).pipe(Effect.provide(thread)),
  ).catch((error) => error.message)
  // Runs timers until none are left, including those set on the way, so the capture has ended
  // before its result is awaited.
  await vi.runAllTimersAsync()
  return { result: await result, page, open }
}

test('the page is told what to draw, whatever the settings hold', async () => {
  const { page, open, result } = await capture({})
  expect(open).toHaveBeenCalledWith('/overlay-capture.html?state=layer-1&w=8&h=9&template=a%26b', {
    width: 8,
    height: 9,
  })
  // JSON escapes the quote, so the settings stay one string within the script and can not end it
  // early.
  expect(page.evaluate).toHaveBeenCalledWith(String.raw`window.__OVERLAY_CFG__ = "\"</script>"`)
  expect(result).toMatchObject({ x: 0, y: 0, width: 8, height: 8, blank: false })
  expect(page.putBack).toHaveBeenCalledOnce()
})

test('a drawing that is not there yet is taken again; where nothing is drawn, once is enough', async () => {
  // The call under way is already counted, so pictures 1 to 3 are empty and the fourth is drawn.
  const late = vi.fn(async () => picture(late.mock.calls.length < 4 ? 0 : 255))
  expect(await capture({ takePicture: late })).toMatchObject({ result: { blank: false } })
  expect(late).toHaveBeenCalledTimes(4)

  const never = vi.fn(async () => picture(0))
  expect(await capture({ takePicture: never })).toMatchObject({ result: { blank: true } })
  // The page claims to have drawn something, so the capture tries up to its limit of ten pictures.
  expect(never).toHaveBeenCalledTimes(10)

  // Answers false just to the question whether anything is drawn, which makes the first empty
  // picture final.
  const evaluate = async (script: string) => !script.includes('querySelector')
  const empty = vi.fn(async () => picture(0))
  expect(await capture({ takePicture: empty, evaluate })).toMatchObject({ result: { blank: true } })
  expect(empty).toHaveBeenCalledOnce()
})

const answerReady = (ready: () => Promise<unknown>) => async (script: string) =>
  script.includes('__OVERLAY_READY__') ? ready() : true

test('a page that hangs or has gone ends the capture, and serves no other', async () => {
  // This promise never settles, so nothing but the time limit of 8 seconds can end the wait.
  const hangs = answerReady(() => new Promise(() => {}))
  const { result, page } = await capture({ evaluate: hangs })
  expect(result).toBe('overlay capture timed out waiting for render')
  expect(page.close).toHaveBeenCalledOnce()
  // A page left halfway is closed, so a later capture can not get it.
  expect(page.putBack).not.toHaveBeenCalled()

  const gone = answerReady(() => Promise.reject(new Error('Target closed')))
  expect(await capture({ evaluate: gone })).toMatchObject({
    result: 'overlay capture window closed before ready',
  })
})
