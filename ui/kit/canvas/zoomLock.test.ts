/*
 * Checks that the zoom lock is restored from storage only when it is a usable zoom, and that the
 * atom follows what storage really holds.
 */
import { expect, test, vi } from 'vitest'
import { storeZoomLock, zoomLock } from './zoomLock'

const KEY = 'quorvane:canvas-zoom-lock'

test.each([
  ['0.75', 0.75],
  ['0', null],
  ['-1', null],
  ['', null],
  ['Infinity', null],
  ['near', null],
])('after a restart the stored text "%s" is the zoom %s', async (stored, zoom) => {
  localStorage.setItem(KEY, stored)
  // The atom reads storage once, while its module loads. Without a fresh import it would keep the
  // value from before the text was stored.
  vi.resetModules()
  const { zoomLock } = await import('./zoomLock')
  expect(zoomLock.get()).toBe(zoom)
})

test('unlocking leaves nothing stored', () => {
  storeZoomLock(1.2)
  expect(zoomLock.get()).toBe(1.2)
  storeZoomLock(null)
  expect(localStorage.getItem(KEY)).toBeNull()
})

test('a storage that fails means no lock', () => {
  const fail = () => {
    throw new Error('denied')
  }
  vi.stubGlobal('localStorage', { getItem: fail, setItem: fail })
  // The failed write is swallowed, and the atom is then set from a new read, not from the 1.2
  // passed in. As that read fails too, the lock is null.
  storeZoomLock(1.2)
  expect(zoomLock.get()).toBeNull()
})
