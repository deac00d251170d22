import { createAtom } from '@xstate/store-react'
import { textOrNull } from '../../../common/checks'
import { recall, remember } from '../remember'

const KEY = 'quorvane:canvas-guide-seen-v2'

const seen = createAtom(recall(KEY, textOrNull) === '1')

export const isCanvasGuideSeen = (): boolean => seen.get()
export const subscribeCanvasGuideSeen = (listener: () => void) =>
  seen.subscribe(listener).unsubscribe

export function markCanvasGuideSeen(): void {
  remember(KEY, '1')
  seen.set(true)
}
