/*
 * Checks which `.env` file is picked and which variables it sets, on real files in a temporary
 * folder made anew for each test. The parsing tests hand `loadDotEnv` a path, which keeps the
 * search of `findEnvFile` out of them.
 */
import * as files from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { findEnvFile, loadDotEnv } from './dotEnv'

// The exports of a built-in module can't be spied on in place, so `lstatSync` is a mock from the
// start, which calls the real one until a test gives it other owners.
vi.mock('node:fs', async (original) => {
  const actual = await original<typeof files>()
  return { ...actual, lstatSync: vi.fn(actual.lstatSync) }
})
const { mkdirSync, mkdtempSync, rmSync, writeFileSync } = files

let folder = ''
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'env-'))
})
afterEach(() => {
  vi.unstubAllEnvs()
  vi.resetAllMocks()
  rmSync(folder, { recursive: true })
})

test.each([
  [`PROBE="x'`, 'x'],
  ['PROBE=b=c', 'b=c'],
  ['  PROBE =  a b  \r', 'a b'],
  [`PROBE=''a''`, `'a'`],
  ['# PROBE=x', undefined],
  ['=x\n\nPROBE', undefined],
  ['PROBE=first\nPROBE=second', 'first'],
])('%j sets %j', (text, value) => {
  // An inherited PROBE would win over the file, since only unset variables are assigned.
  vi.stubEnv('PROBE', undefined)
  const file = join(folder, '.env')
  writeFileSync(file, text)
  loadDotEnv(file)
  expect(process.env.PROBE).toBe(value)
})

test('leaves a variable alone that the environment has, even an empty one', () => {
  vi.stubEnv('PROBE', '')
  const file = join(folder, '.env')
  writeFileSync(file, 'PROBE=x')
  loadDotEnv(file)
  expect(process.env.PROBE).toBe('')
})

test('looks for the file in six folders, the nearest first', () => {
  const file = join(folder, '.env')
  writeFileSync(file, '')
  const fifthBelow = join(folder, '1/2/3/4/5')
  mkdirSync(join(fifthBelow, '6'), { recursive: true })
  // The search visits 5, 4, 3, 2, 1 and then `folder`, the sixth; from one level deeper it ends at
  // 1.
  expect(findEnvFile(fifthBelow)).toBe(file)
  expect(findEnvFile(join(fifthBelow, '6'))).toBeNull()
})

test.skipIf(process.platform === 'win32').each([
  ['root', true, 0],
  ['this user', true, 1000],
  ["the owner of the application's folder", true, 1001],
  ['somebody else', false, 1002],
])('a file that belongs to %s counts: %s', (_, counts, owner) => {
  const application = join(folder, 'app/dist')
  const near = join(folder, 'app/.env')
  const far = join(folder, '.env')
  mkdirSync(application, { recursive: true })
  for (const file of [near, far]) writeFileSync(file, '')
  // With 1002, `near` matches none of 0, 1000 and 1001, so the search goes on to `far`, which
  // counts because unlisted paths get owner 0.
  const owners: Record<string, number> = { [application]: 1001, [near]: owner }
  vi.spyOn(process, 'getuid').mockReturnValue(1000)
  vi.mocked(files.lstatSync).mockImplementation(
    (path) => ({ uid: owners[String(path)] ?? 0 }) as files.Stats,
  )
  expect(findEnvFile(application)).toBe(counts ? near : far)
})
