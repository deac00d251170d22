/*
 * Tests the encrypted secrets against real files in a temporary folder that is new for each test.
 * A function that answers with a key or with null plays the platform's protected storage. Calling
 * createSecrets again on the same folder acts as a restart, since only the files carry over.
 */
import { randomBytes } from 'node:crypto'
import { mkdtemp, readdir, readFile, rm, stat, truncate, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createSecrets } from './secrets'

let folder: string
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'secrets-'))
})
afterEach(() => rm(folder, { recursive: true }))

const unprotected = async () => null
const protectedBy = (key: Buffer) => async () => key

// The slash in the name is encoded, so the secret remains a single file directly in the folder.
// The accented letters show that the text survives as UTF-8.
test('keeps a secret for the next start, for this user alone and never in the clear', async () => {
  await createSecrets(folder, unprotected).write('session/token', 'bí mật')
  expect(await createSecrets(folder, unprotected).read('session/token')).toBe('bí mật')

  const files = await readdir(join(folder, 'secrets'))
  for (const file of files)
    expect(await readFile(join(folder, 'secrets', file), 'utf8')).not.toContain('bí mật')
  // Windows has no such permission bits. The mask 0o777 cuts the file type off the mode.
  if (process.platform !== 'win32') {
    expect((await stat(join(folder, 'secrets'))).mode & 0o777).toBe(0o700)
    expect((await stat(join(folder, 'secrets', 'key'))).mode & 0o777).toBe(0o600)
  }
})

test('leaves no key beside the secrets when the platform protects it', async () => {
  const key = randomBytes(32)
  const secrets = createSecrets(folder, protectedBy(key))
  await secrets.write('token', 'one')
  expect(await readdir(join(folder, 'secrets'))).toEqual(['token.secret'])
  expect(await secrets.read('token')).toBe('one')
})

// 'early' is sealed with the protected key, 'late' with the one in the key file. Reading tries the
// stored key first; it fails the cipher's check on 'early', so the protected key gets its turn.
test('reads what was written before the protected storage came or went', async () => {
  const key = randomBytes(32)
  await createSecrets(folder, protectedBy(key)).write('early', 'one')
  await createSecrets(folder, unprotected).write('late', 'two')

  const secrets = createSecrets(folder, protectedBy(key))
  expect([await secrets.read('early'), await secrets.read('late')]).toEqual(['one', 'two'])
  expect(await createSecrets(folder, unprotected).read('early')).toBeNull()
})

// The 60 random bytes are enough for the 12 of the IV and the 16 of the tag, so it is the tag that
// exposes the change. After the key is lost, the next write makes a new one.
test.each([
  ['a removed secret', (path: string) => rm(path)],
  ['an emptied file', (path: string) => truncate(path)],
  ['a changed file', (path: string) => writeFile(path, randomBytes(60).toString('base64'))],
  ['a lost key', (path: string) => rm(join(path, '..', 'key'))],
])('%s reads as no secret, and a new one can be written', async (_, harm) => {
  const secrets = createSecrets(folder, unprotected)
  await secrets.write('token', 'one')
  await harm(join(folder, 'secrets', 'token.secret'))
  expect(await secrets.read('token')).toBeNull()
  await secrets.write('token', 'two')
  expect(await secrets.read('token')).toBe('two')
})

test('a removal is not overtaken by the write before it', async () => {
  const key = randomBytes(32)
  // The write has to wait 5 ms for its key, while the removal needs none. Unless they took turns,
  // the removal would finish first and the secret would remain.
  const slowKey = () => new Promise<Buffer>((resolve) => setTimeout(resolve, 5, key))
  const secrets = createSecrets(folder, slowKey)
  await Promise.all([secrets.write('token', 'one'), secrets.remove('token')])
  expect(await secrets.read('token')).toBeNull()
})
