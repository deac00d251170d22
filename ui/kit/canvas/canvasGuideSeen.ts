import { createChanges } from './changes'

const KEY = 'quorvane:canvas-guide-seen-v2'

const changes = createChanges()
export const subscribeCanvasGuideSeen = changes.subscribe

export const isCanvasGuideSeen = (): boolean => localStorage.getItem(KEY) === '1'

export function markCanvasGuideSeen(): void {
  localStorage.setItem(KEY, '1')
  changes.notify()
}
