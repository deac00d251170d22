import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { get } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startService } from './service'

let folder: string
let service: Awaited<ReturnType<typeof startService>>
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-service-'))
  await mkdir(join(folder, 'resources/models'), { recursive: true })
  await writeFile(join(folder, 'resources/models/tokens.txt'), 'xin chào')
  await writeFile(join(folder, 'secret.txt'), 'secret')
  service = await startService({
    resourcesDir: join(folder, 'resources'),
    kept: { folder: join(folder, 'service'), port: 0, write: writeFile },
  })
})
afterAll(async () => {
  service.stop()
  await rm(folder, { recursive: true })
})

/** Sends the path as it stands; `fetch` would take the dots out. */
const ask = (path: string) =>
  new Promise((resolve, reject) => {
    const { hostname, port } = new URL(service.address)
    get({ hostname, port, path }, async (response) =>
      resolve([response.statusCode, await text(response)]),
    ).on('error', reject)
  })

test.each([
  ['/models/tokens.txt', [200, 'xin chào']],
  ['/models', [404, '']],
  ['/models/none.txt', [404, '']],
  ['/../secret.txt', [404, '']],
  ['/models/%2e%2e/%2e%2e/secret.txt', [400, '']],
  ['/..%2fsecret.txt', [404, '']],
  ['/server/teams/me', [401, '']],
])('%s', async (path, answer) => {
  expect(await ask(path)).toEqual(answer)
})

test('a test sets the next answer of a path', async () => {
  await service.answerNext('/models/tokens.txt', () => new Response(null, { status: 503 }))
  expect(await ask('/models/tokens.txt')).toEqual([503, ''])
  expect(await ask('/models/tokens.txt')).toEqual([200, 'xin chào'])
})
