/*
 * Writes texts with `reg` and reads them back through the export, on Windows only.
 */
import { execFileSync } from 'node:child_process'
import { afterAll, expect, test } from 'vitest'
import { readRegistry } from './readRegistry'

const KEY = 'HKCU\\Software\\Quorvane Tools Test'
const isWindows = process.platform === 'win32'
afterAll(() => void (isWindows && execFileSync('reg', ['delete', KEY, '/f'])))

test.runIf(isWindows).each(['REG_SZ', 'REG_EXPAND_SZ'])(
  'reads a text of the kind %s',
  async (kind) => {
    // The variable must come back unexpanded and the accents intact; the length makes the export
    // break its hex bytes over several lines.
    const text = `%USERPROFILE%\\OneDrive\\Tài liệu ${'của tôi '.repeat(9)}`
    execFileSync('reg', ['add', KEY, '/v', 'Folder', '/t', kind, '/d', text, '/f'])
    expect(await readRegistry(KEY, 'Folder')).toBe(text)
    expect(await readRegistry(KEY, 'Other')).toBeUndefined()
  },
)
