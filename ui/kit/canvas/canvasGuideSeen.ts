import { createStore } from '@xstate/store'

const KEY = 'quorvane:canvas-guide-seen-v2'

const guide = createStore({
  context: { seen: localStorage.getItem(KEY) === '1' },
  on: { dismissed: () => ({ seen: true }) },
})

export const isCanvasGuideSeen = (): boolean => guide.get().context.seen
export const subscribeCanvasGuideSeen = (listener: () => void) =>
  guide.subscribe(listener).unsubscribe

export function markCanvasGuideSeen(): void {
  localStorage.setItem(KEY, '1')
  guide.trigger.dismissed()
}
