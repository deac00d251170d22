import { createHmac } from 'node:crypto'
import { once } from 'node:events'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { get, type IncomingMessage } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { setImmediate, setTimeout } from 'node:timers/promises'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { Turn } from '../../common/bridge'
import { Peer } from '../../common/peer'
import { mediaPath } from './bridge/paths'
import { LoopbackServer } from './LoopbackServer'

vi.mock('node:timers/promises', async (load) => {
  const real = await load<typeof import('node:timers/promises')>()
  return { ...real, setTimeout: vi.fn(real.setTimeout) }
})

let folder: string
let server: LoopbackServer
let port: number
let key: string

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'loopback-'))
  await writeFile(join(folder, 'clip.MOV'), Buffer.alloc(1000, 'x'))
  await writeFile(join(folder, 'empty.mp4'), '')
  server = new LoopbackServer({
    appDataDir: folder,
    page: (_, response) => response.end('the page'),
    bridgeScript: () => '',
    contentSecurityPolicy: null,
    answer: (name) => (name === 'scene_split' ? cutUntilPageGone() : 'answer'),
  })
  port = await server.start()
  key = server.address('').split('#key=')[1] ?? ''
})

afterAll(async () => {
  server.stop()
  await rm(folder, { recursive: true })
})

async function cutUntilPageGone() {
  await once(server.pageGone, 'abort')
  throw new Error('interrupted')
}

const signed = (path: string, signingKey = key) =>
  `${path}?signature=${createHmac('sha256', signingKey).update(path).digest('hex')}`

async function request(path: string, headers: Record<string, string> = {}) {
  const response = await new Promise<IncomingMessage>((resolve) =>
    get({ port, path, headers }, resolve),
  )
  const { statusCode: status, headers: answered } = response
  return { status, headers: answered, body: (await buffer(response)).toString() }
}

describe('media', () => {
  const whole = { status: 200, 'content-length': '1000' }
  test.each([
    ['clip.MOV', undefined, { ...whole, 'content-type': 'video/quicktime' }],
    ['clip.MOV', 'bytes=100-', { status: 206, 'content-range': 'bytes 100-999/1000' }],
    ['clip.MOV', 'bytes=0-5000', { status: 206, 'content-range': 'bytes 0-999/1000' }],
    ['clip.MOV', 'bytes=0-9,20-29', { status: 206, 'content-length': '10' }],
    ['clip.MOV', 'bytes=-500', whole],
    ['clip.MOV', 'bytes=1000-', { status: 416, 'content-range': 'bytes */1000' }],
    ['clip.MOV', 'bytes=5-3', { status: 416, 'content-range': 'bytes */1000' }],
    ['empty.mp4', undefined, { status: 416, 'content-range': 'bytes */0' }],
    ['missing.mp4', undefined, { status: 404 }],
    ['.', undefined, { status: 404 }],
    ['%E0%A4%A', undefined, { status: 404 }],
  ])('serves %s with range %s', async (name, range, expected) => {
    const headers: Record<string, string> = range ? { range } : {}
    for (const path of [
      `${mediaPath(folder)}/${name}`,
      `/media/${encodeURIComponent(`${folder}/`)}${name}`,
    ]) {
      const { status, headers: answered } = await request(signed(path), headers)
      expect({ ...answered, status }).toMatchObject(expected)
    }
  })
})

const signedFor = {
  itself: (path: string) => signed(path),
  nothing: (path: string) => path,
  'another address': (path: string) => signed('/media/local/other').replace(/^[^?]*/, path),
  'another run': (path: string) => signed(path, 'its key'),
}

test.each([
  ['itself', {}, { page: 200, files: 200 }],
  ['nothing', {}, { page: 200, files: 403 }],
  ['another address', {}, { page: 200, files: 403 }],
  ['another run', {}, { page: 200, files: 403 }],
  ['itself', { host: 'example.com' }, { page: 403, files: 403 }],
  ['itself', { origin: 'http://example.com' }, { page: 403, files: 403 }],
  ['itself', { origin: 'http://localhost:1' }, { page: 403, files: 403 }],
  ['itself', { 'sec-fetch-site': 'same-site' }, { page: 403, files: 403 }], // another port's page
] as const)('an address signed for %s, asked with %j', async (purpose, headers, expected) => {
  const sign = signedFor[purpose]
  const status = async (path: string) => (await request(sign(path), headers)).status
  expect(await status('/')).toBe(expected.page)
  expect(await status('/bridge.js')).toBe(expected.page)
  expect(await status(mediaPath(join(folder, 'clip.MOV')))).toBe(expected.files)
  expect(await status('/imports/clip.mp4')).toBe(expected.files)

  const socket = new WebSocket(`ws://127.0.0.1:${port}${sign('/bridge')}`, { headers })
  const outcome = await new Promise((resolve) => {
    socket.on('open', () => resolve(200))
    socket.on('unexpected-response', (_, response) => resolve(response.statusCode))
    socket.on('error', () => {})
  })
  socket.terminate()
  expect(outcome).toBe(expected.files)
})

/** A page with this loss, which hears of events. */
async function openPage(loss?: string) {
  const socket = new WebSocket(`ws://127.0.0.1:${port}${signed('/bridge')}`)
  const heard: unknown[] = []
  const peer = new Peer(
    (data) => socket.send(data),
    (name, [event]) => {
      if (name === 'alive') return true
      heard.push(event)
      return event === 'page:ending' ? loss : undefined
    },
  )
  socket.on('message', (data) => peer.receive(data.toString()))
  await once(socket, 'open')
  const takeTurn = (turn: Turn) => peer.call('bridge:takeTurn', turn)
  return {
    heard,
    takeTurn,
    close: () => socket.terminate(),
    save: () => peer.call('draft:save'),
    cut: () => peer.call('scene_split'),
    stopAnswering: () => socket.pause(),
    answerAgain: () => socket.resume(),
  }
}

test('one page works at a time, and another takes its place once nothing gets lost', async () => {
  const first = await openPage()
  const second = await openPage()
  expect(await first.takeTurn('ifFree')).toBeNull()
  expect(await second.takeTurn('ifFree')).toBe('open')
  const { pageGone } = server
  expect(await second.takeTurn('takeOver')).toBeNull()
  expect(pageGone.aborted).toBe(true) // nobody waits for what the first had asked for
  await expect.poll(() => first.heard).toEqual(['page:ending', 'page:replaced'])
  expect(await first.takeTurn('ifFree')).toBe('open')
  second.close()
  await expect.poll(() => first.takeTurn('ifFree')).toBeNull()
  first.close()
})

test.each<[loss: string, Turn, unknown]>([
  ['busy', 'takeOver', 'busy'],
  ['busy', 'stopWork', null],
  ['unsaved', 'takeOver', 'unsaved'],
  ['unsaved', 'stopWork', 'unsaved'],
])('a page that is %s, and another that would %s', async (loss, turn, answer) => {
  const first = await openPage(loss)
  const second = await openPage()
  await expect.poll(() => first.takeTurn('ifFree')).toBeNull()
  expect(await second.takeTurn(turn)).toBe(answer)
  first.close()
  second.close()
})

test('a page that sleeps makes way after a while, and saves nothing any more', async () => {
  const asleep = await openPage()
  const page = await openPage()
  await expect.poll(() => asleep.takeTurn('ifFree')).toBeNull()
  expect(await asleep.save()).toBe('answer')
  asleep.stopAnswering()
  vi.mocked(setTimeout).mockResolvedValueOnce(null)
  expect(await page.takeTurn('takeOver')).toBeNull()
  const late = asleep.save()
  asleep.answerAgain()
  await expect(late).rejects.toThrow('Another page works')
  await expect.poll(() => asleep.heard).toContain('page:replaced')
  expect(await page.save()).toBe('answer')
  asleep.close()
  page.close()
})

test('a page that is loaded again never waits for its former self', async () => {
  const former = await openPage()
  await expect.poll(() => former.takeTurn('ifFree')).toBeNull()
  former.stopAnswering() // its connection ends a moment later
  const page = await openPage()
  const answer = page.takeTurn('ifFree')
  former.close()
  expect(await answer).toBeNull()
  page.close()
})

test('a page takes nothing for failed that ends with the application, and hears what is finished', async () => {
  const page = await openPage()
  await expect.poll(() => page.takeTurn('ifFree')).toBeNull()
  const failed = vi.fn()
  page.cut().catch(failed)
  await page.save() // by now, the other request has arrived too
  server.endWork()
  await setImmediate()
  server.send('ffmpeg:progress')
  await expect.poll(() => page.heard).toEqual(['ffmpeg:progress'])
  expect(failed).not.toHaveBeenCalled()
  page.close()
})
