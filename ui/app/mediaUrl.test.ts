/*
 * Pins the address for POSIX paths, where a backslash belongs to the name, and for Windows drives
 * and shares.
 */
import { expect, test } from 'vitest'
import { mediaUrl } from './mediaUrl'

test.each([
  ['/home/an/Cảnh 1 #2?.mp4', '/media/local/home/an/C%E1%BA%A3nh%201%20%232%3F.mp4'],
  ['/home/an/50%\\done.mp4', '/media/local/home/an/50%25%5Cdone.mp4'],
  ['C:\\Video\\a.mp4', '/media/local/C%3A/Video/a.mp4'],
  ['\\\\server\\share\\a.mp4', '/media/local//server/share/a.mp4'],
])('%s', (path, url) => {
  expect(mediaUrl(path)).toBe(url)
})
