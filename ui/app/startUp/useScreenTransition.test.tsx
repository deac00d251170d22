/*
 * Tests the fade between screens without real animations. The mocks keep a list of the container's
 * running animations, and each test changes the target, ends the fades by hand and looks at the
 * rendered screen and what is left in the list.
 */
import { act, useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { renderHook } from '../../testing/render'
import type { AppScreen } from './selectAppScreen'
import { useScreenTransition } from './useScreenTransition'

/** Those of the container; a test ends them by hand. */
let animations: { onfinish?: (() => void) | null; cancel(): void }[]

beforeEach(() => {
  animations = []
  vi.spyOn(HTMLElement.prototype, 'getAnimations').mockImplementation(
    () => [...animations] as Animation[],
  )
  // Nothing finishes by itself here; `cancel` takes the animation out of the list, so the list's
  // length tells what still runs.
  vi.spyOn(HTMLElement.prototype, 'animate').mockImplementation(() => {
    const animation = {
      cancel() {
        animations = animations.filter((other) => other !== animation)
      },
    }
    animations.push(animation)
    return animation as unknown as Animation
  })
})

/** Both fades last equally long, so they end in the order in which they began. */
const finishAll = () =>
  act(async () => {
    // Goes over a copy, so that an entering fade begun meanwhile is not finished too.
    for (const { onfinish } of [...animations]) onfinish?.()
  })

function useLoading() {
  const [target, setTarget] = useState<AppScreen>('loading')
  const { renderedScreen, containerRef } = useScreenTransition(target)
  // The hook draws nothing, so the container is made during the render, before the layout effect
  // looks for it.
  containerRef.current ??= document.createElement('div')
  return { renderedScreen, setTarget }
}

test.each<[string, AppScreen[], AppScreen, string]>([
  ['a screen gives way to the next', ['login'], 'login', 'entering'],
  ['the latest of two changes wins', ['login', 'ready'], 'ready', 'entering'],
  [
    'a change and its reversal leave the screen as it was',
    ['login', 'loading'],
    'loading',
    'at rest',
  ],
  ['so do two changes and a reversal', ['login', 'ready', 'loading'], 'loading', 'at rest'],
])('%s', async (_name, targets, shown, end) => {
  const transition = await renderHook(useLoading)
  for (const target of targets) {
    expect(transition.current.renderedScreen).toBe('loading')
    await act(async () => transition.current.setTarget(target))
  }
  await finishAll()
  expect(transition.current.renderedScreen).toBe(shown)
  // After a real change the entering fade still runs. After a reversal the leaving ones were
  // cancelled and none begins.
  expect(animations).toHaveLength(end === 'entering' ? 1 : 0)
})

test('a window that is closed during a fade goes on to the next screens at once', async () => {
  const transition = await renderHook(useLoading)
  await act(async () => transition.current.setTarget('login'))
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  // No fade is finished by hand here: the event alone must bring the next screen.
  await act(async () => document.dispatchEvent(new Event('visibilitychange')))
  expect(transition.current.renderedScreen).toBe('login')
  await act(async () => transition.current.setTarget('ready'))
  expect(transition.current.renderedScreen).toBe('ready')
})
