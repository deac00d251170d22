import { once } from 'node:events'
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { get } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { enqueueWrite, lastWritesDone, readFileGraceful } from '../host/lib/atomicFile'
import { approve } from '../tests/support/signIn'
import { startService } from './service'

const PAGE = 'http://quorvane.localhost'

let folder: string
let service: Awaited<ReturnType<typeof startService>>
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-service-'))
  await mkdir(join(folder, 'resources/models'), { recursive: true })
  await writeFile(join(folder, 'resources/models/tokens.txt'), 'xin chào')
  await mkdir(join(folder, 'releases'))
  await writeFile(join(folder, 'releases/next.tar.gz'), 'a release')
  await writeFile(join(folder, 'secret.txt'), 'secret')
  service = await start()
})
afterEach(async () => {
  await service.stop()
  await lastWritesDone()
  await rm(folder, { recursive: true })
})

const start = (port = 0) =>
  startService({
    resourcesDir: join(folder, 'resources'),
    publishedDir: folder,
    kept: { folder, port, read: readFileGraceful, write: enqueueWrite },
  })

/** Sends the path as it stands; `fetch` would take the dots out. */
const ask = (path: string) =>
  new Promise((resolve, reject) => {
    const { hostname, port } = new URL(service.address)
    get({ hostname, port, path }, async (response) =>
      resolve([response.statusCode, await text(response)]),
    ).on('error', reject)
  })

test('gives out what is there to download, and nothing beside it', async () => {
  const answers = {
    '/models/tokens.txt': [200, 'xin chào'],
    '/releases/next.tar.gz': [200, 'a release'],
    '/models': [404, ''],
    '/models/none.txt': [404, ''],
    '/../secret.txt': [404, ''],
    '/models/%2e%2e/%2e%2e/secret.txt': [400, ''],
    '/..%2fsecret.txt': [404, ''],
    '/releases/..%2fsecret.txt': [404, ''],
  }
  for (const [path, answer] of Object.entries(answers)) expect(await ask(path)).toEqual(answer)
})

const request = (path: string, init?: RequestInit) =>
  fetch(`${service.address}/server${path}`, { ...init, headers: { Origin: PAGE } })

const initiate = async () =>
  (await request('/device/initiate', { method: 'POST', body: '{}' })).json()

test('the application’s page may read every answer, also one that a test has set', async () => {
  const preflight = await request('/teams/me', { method: 'OPTIONS' })
  const allowed = (kind: string) => preflight.headers.get(`Access-Control-Allow-${kind}`)
  expect(allowed('Methods')).toBe('GET,POST,PATCH,DELETE')
  expect(allowed('Headers')).toBe('Authorization,Content-Type,x-d1-bookmark')

  await service.answerNext('/server/teams/me', () => new Response(null, { status: 503 }))
  const answers = [
    await request('/teams/me'),
    await request('/teams/me'),
    await request('/device/check'),
    await request('/device/initiate', { method: 'POST' }),
    await request('/device/initiate', { method: 'POST', body: '{}' }),
  ]
  expect(answers.map(({ status }) => status)).toEqual([503, 401, 404, 400, 200])
  for (const { headers } of answers) {
    expect(headers.get('Access-Control-Allow-Origin')).toBe('*')
    expect(headers.get('Access-Control-Expose-Headers')).toBe('x-d1-bookmark')
    expect(headers.get('Cache-Control')).toBe('no-store') // or a token stays in the browser's cache
  }
  const bookmarks = answers.map(({ headers }) => headers.get('x-d1-bookmark'))
  expect(bookmarks[0]).toMatch(/./)
  expect(bookmarks.map((bookmark) => bookmark === bookmarks[0])).toEqual([
    true,
    true,
    true,
    true,
    false,
  ])
})

function connect(code: string, origin = PAGE) {
  const address = service.address.replace('http', 'ws')
  return new WebSocket(`${address}/server/device/ws?code=${code}`, { origin })
}

test('the waiting computer hears at once how the user decided, and also when it comes late', async () => {
  const { code } = await initiate()
  const heard: string[] = []
  const socket = connect(code).on('message', (data) => heard.push(String(data)))
  await once(socket, 'open')
  socket.send('ping')
  await expect.poll(() => heard).toEqual(['pong'])
  await request('/device/cancel', { method: 'POST', body: JSON.stringify({ code }) })
  connect(code).on('message', (data) => heard.push(String(data)))
  await expect.poll(() => heard).toEqual(['pong', ...Array(2).fill('{"type":"cancelled"}')])
})

test('a socket is refused for an unknown code, a website, and when a test says so', async () => {
  const { code } = await initiate()
  const refusal = async (socket: WebSocket) => {
    const [, { statusCode }] = await once(
      socket.on('error', () => {}),
      'unexpected-response',
    )
    return statusCode
  }
  expect(await refusal(connect('other'))).toBe(404)
  expect(await refusal(connect(code, 'https://example.com'))).toBe(403)
  await service.answerNext('/server/device/ws', () => new Response(null, { status: 503 }))
  expect(await refusal(connect(code))).toBe(503)
  await once(connect(code), 'open')
})

test.each(['/server/device/initiate', '/server/device/cancel', '/sign-in/any'])(
  'a body without an end is refused before anybody has signed in: %s',
  async (path) => {
    let sent = 0
    const body = new ReadableStream({
      pull: (stream) => {
        sent++
        stream.enqueue(new Uint8Array(10_000))
      },
    })
    const request = { method: 'POST', body, duplex: 'half' } as RequestInit
    const status = await fetch(service.address + path, request).then(
      (answer) => answer.status,
      () => 'hung up',
    )
    expect([413, 'hung up']).toContain(status)
    expect(sent).toBeLessThan(10_000)
  },
)

test('whatever was answered is there after a kill, at the same address', async () => {
  const { code, verificationUrl } = await initiate()
  await service.stop() // which writes nothing
  service = await start(Number(new URL(service.address).port))
  await approve(await service.addressForUser(verificationUrl))
  const check = async () => (await request(`/device/check?code=${code}`)).json()
  const { sessionToken } = await check()
  expect(await readFile(join(folder, 'state.json'), 'utf8')).not.toContain(sessionToken)

  await service.stop()
  service = await start()
  const status = async (token: string) => {
    const headers = { Authorization: `Bearer ${token}` }
    return (await fetch(`${service.address}/server/auth/get-session`, { headers })).status
  }
  expect(await status(sessionToken)).toBe(200)
  // Had that answer been lost, the next one would bring a token that works as well.
  expect(await status((await check()).sessionToken)).toBe(200)
})

test.each(['', '{"accounts":[', '[]', '{"accounts":[{}],"sessions":[],"deviceLogins":[]}'])(
  'a file that holds %j is put aside, and signs nobody out',
  async (damaged) => {
    const file = join(folder, 'state.json')
    const restart = async () => {
      await service.stop()
      await lastWritesDone()
      await writeFile(file, damaged)
      service = await start()
    }
    const { code } = await initiate()
    await restart()
    expect((await request(`/device/check?code=${code}`)).status).toBe(200)
    expect(await readFile(`${file}.damaged`, 'utf8')).toBe(damaged)

    await restart()
    await writeFile(`${file}.copy`, damaged)
    expect((await request(`/device/check?code=${code}`)).status).toBe(404)
    expect((await initiate()).userCode).toBeDefined()
  },
)

test('an answer that could not be kept is none', async () => {
  await initiate()
  await mkdir(join(folder, 'state.json.tmp')) // in the way of the next write
  expect((await request('/device/initiate', { method: 'POST', body: '{}' })).status).toBe(500)
  expect((await request('/teams/me')).status).toBe(401)
})

test('while its file can not be read nobody is answered, for everyone would be signed out', async () => {
  await mkdir(join(folder, 'state.json'))
  await expect(request('/teams/me')).rejects.toThrow()
  await rm(join(folder, 'state.json'), { recursive: true })
  // An attempt of the service itself may still be under way.
  await expect.poll(async () => (await request('/teams/me')).status).toBe(401)
})
