/*
 * Compares the page's own path functions with `node:path`, whose `posix` and `win32` variants give
 * the expected answers whatever platform the tests run on. The joined cases are used again as
 * input for `dirname`, while `mediaPath` is held against addresses written out by hand.
 */
import { posix, win32 } from 'node:path'
import { expect, test } from 'vitest'
import { hostPaths, mediaPath } from './paths'

test.each([
  [
    'linux',
    posix,
    [
      ['/home/an', 'clips', 'a.mp4'],
      ['/home/an/', '../binh'],
      ['a', '', './b/'],
      ['/', '..'],
      ['..', 'x'],
      [''],
    ],
    ['a.mp4', '../a.mp4', '/mnt/disk/', '/a.mp4', 'C:\\a.mp4'],
  ],
  [
    'win32',
    win32,
    [
      ['C:\\Users\\An', 'clips/a.mp4'],
      ['C:\\', '..', 'x'],
      ['\\\\nas\\video', 'a', '..', 'b'],
      ['a/b', '..'],
      [''],
    ],
    ['a.mp4', 'b\\a.mp4', 'D:\\', 'd:/video/a.mp4', '\\\\nas\\video\\a.mp4'],
  ],
] as const)('joins and splits like the %s host', (platform, node, cases, typed) => {
  const { join, resolve, dirname, sep } = hostPaths(platform)
  expect(sep).toBe(node.sep)
  for (const parts of cases) expect(join(...parts)).toBe(node.join(...parts))
  for (const path of cases.map((parts) => node.join(...parts))) {
    expect(dirname(path), path).toBe(node.dirname(path))
  }
  // The first case is an absolute folder on both hosts; with a relative one, `node.resolve` would
  // put the working directory in front.
  const folder = node.join(...cases[0])
  for (const path of typed) expect(resolve(folder, path)).toBe(node.resolve(folder, path))
})

// A backslash stays part of the name in a path that starts with `/`, hence `%5C`.
test.each([
  ['/home/an/Cảnh 1 #2?.mp4', '/media/local/home/an/C%E1%BA%A3nh%201%20%232%3F.mp4'],
  ['/home/an/50%\\done.mp4', '/media/local/home/an/50%25%5Cdone.mp4'],
  ['C:\\Video\\a.mp4', '/media/local/C%3A/Video/a.mp4'],
  ['\\\\server\\share\\a.mp4', '/media/local//server/share/a.mp4'],
])('the page gets %s from %s', (path, address) => {
  expect(mediaPath(path)).toBe(address)
})
