import { createAtom } from '@xstate/store-react'
import { textOrNull } from '../../../common/checks'
import { recall, remember } from '../remember'

const KEY = 'quorvane:canvas-guide-seen-v2'

/** Whether the user has learned how to move around on a canvas. */
export const canvasGuideSeen = createAtom(recall(KEY, textOrNull) === '1')

export const isCanvasGuideSeen = (): boolean => canvasGuideSeen.get()
export const subscribeCanvasGuideSeen = (listener: () => void) =>
  canvasGuideSeen.subscribe(listener).unsubscribe

export function markCanvasGuideSeen(): void {
  if (canvasGuideSeen.get()) return
  remember(KEY, '1')
  canvasGuideSeen.set(true)
}
