import { posix, win32 } from 'node:path'
import { expect, test } from 'vitest'
import { hostPaths } from './paths'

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
  ],
] as const)('joins and splits like the %s host', (platform, node, cases) => {
  const { join, dirname, sep } = hostPaths(platform)
  expect(sep).toBe(node.sep)
  for (const parts of cases) expect(join(...parts)).toBe(node.join(...parts))
  for (const path of cases.map((parts) => node.join(...parts))) {
    expect(dirname(path), path).toBe(node.dirname(path))
  }
})
