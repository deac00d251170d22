import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { recordOf, text } from '../../common/checks'
import { lastWritesDone } from './atomicFile'
import { copyOf, keptRecord } from './keptRecord'

vi.mock('node:fs/promises', async (importOriginal) => {
  const real = await importOriginal<typeof import('node:fs/promises')>()
  return { ...real, readFile: vi.fn(real.readFile) }
})

let folder: string
let file: string
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-kept-'))
  file = join(folder, 'names.json')
})
afterEach(async () => {
  await lastWritesDone()
  await rm(folder, { recursive: true })
})

/** As after a start: what it knows is on the disk. */
const record = () => keptRecord<Record<string, string>>(file, recordOf(text), {})
const save = (names: Record<string, string>) => record().change(() => names)

test.each([
  ['cut short', '{"a":"Lan","b":"Mi'],
  ['empty', ''],
  ['full of zeros', '\0'.repeat(24)],
  ['a list', '["Lan","Minh"]'],
  ['of other entries', '{"a":{"first":"Lan"}}'],
])('a file that is %s gives way to its last good state, which is told once', async (_, damaged) => {
  await save({ a: 'Lan', b: 'Minh' })
  await writeFile(file, damaged)
  const restored = record()
  expect(await restored.read()).toEqual({ a: 'Lan', b: 'Minh' })
  expect([await restored.wasDamaged(), await restored.wasDamaged()]).toEqual([true, false])
  expect(await readFile(`${file}.damaged`, 'utf8')).toBe(damaged)

  await lastWritesDone()
  await rm(copyOf(file))
  expect(await record().read()).toEqual({ a: 'Lan', b: 'Minh' })
  expect(await record().wasDamaged()).toBe(false)
})

test('a record is also told to be damaged where nothing is left of it', async () => {
  await save({ a: 'Lan' })
  await lastWritesDone()
  for (const path of [file, copyOf(file)]) await writeFile(path, '')
  const begun = record()
  expect(await begun.read()).toEqual({})
  expect(await begun.wasDamaged()).toBe(true)
  expect(await record().wasDamaged()).toBe(false)
})

test('a change counts without its copy, and the next one brings that up to date', async () => {
  await save({ a: 'Lan' })
  await lastWritesDone()
  const obstacle = `${copyOf(file)}.tmp`
  await mkdir(obstacle) // as on a full disk
  await save({ a: 'Lan', b: 'Minh' })
  expect(await record().read()).toEqual({ a: 'Lan', b: 'Minh' })
  await lastWritesDone()
  expect(await readFile(copyOf(file), 'utf8')).toBe('{"a":"Lan"}')
  await rm(obstacle, { recursive: true })
  await save({ a: 'Lan', b: 'Minh', c: 'An' })
  await lastWritesDone()
  expect(await readFile(copyOf(file), 'utf8')).toBe(await readFile(file, 'utf8'))
})

test('a file that another program has locked is not taken for damaged', async () => {
  await save({ a: 'Lan' })
  await lastWritesDone()
  const locked = Object.assign(new Error('EBUSY: resource busy or locked, open'), { errno: -16 })
  vi.mocked(readFile).mockRejectedValueOnce(locked)
  expect(await record().read()).toEqual({ a: 'Lan' })
  expect((await readdir(folder)).sort()).toEqual(['names.json', 'names.json.copy'])
})
