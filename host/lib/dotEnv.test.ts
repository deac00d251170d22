import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { findEnvFile, loadDotEnv } from './dotEnv'

let folder = ''
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'env-'))
})
afterEach(() => {
  vi.unstubAllEnvs()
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
  expect(findEnvFile(fifthBelow)).toBe(file)
  expect(findEnvFile(join(fifthBelow, '6'))).toBeNull()
})
