import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { get, type IncomingMessage } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { LoopbackServer } from './LoopbackServer'

let folder: string
let server: LoopbackServer
let port: number
let cookie: string

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'loopback-'))
  await writeFile(join(folder, 'clip.MOV'), Buffer.alloc(1000, 'x'))
  await writeFile(join(folder, 'empty.mp4'), '')
  server = new LoopbackServer({
    appDataDir: folder,
    page: (_, response) => response.end('the page'),
    bridgeScript: '',
    contentSecurityPolicy: true,
    answer: () => 'answer',
  })
  port = await server.start()
  const entry = await request(server.address(''))
  cookie = entry.headers['set-cookie']?.[0]?.split(';')[0] ?? ''
})

afterAll(async () => {
  server.stop()
  await rm(folder, { recursive: true })
})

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
    const headers = { cookie, ...(range && { range }) }
    for (const path of [
      `/media/local${folder}/${name}`,
      `/media/${encodeURIComponent(`${folder}/`)}${name}`,
    ]) {
      const { status, headers: answered } = await request(path, headers)
      expect({ ...answered, status }).toMatchObject(expected)
    }
  })
})

test.each([
  ['with the key, under an own name', {}, 200],
  ['without the key', { cookie: '' }, 403],
  ['with a wrong key', { cookie: 'quorvane-key=wrong' }, 403],
  ['under a foreign name', { host: 'example.com' }, 403],
  ['from another origin', { origin: 'http://example.com' }, 403],
  ['from another port of this machine', { origin: 'http://localhost:1' }, 403],
  ['of a picture in a page on another port', { 'sec-fetch-site': 'same-site' }, 403],
])('a request %s', async (_, headers, expected) => {
  const sent = { cookie, ...headers }
  for (const path of ['/', '/bridge.js', `/media/local${folder}/clip.MOV`]) {
    expect((await request(path, sent)).status).toBe(expected)
  }
  const socket = new WebSocket(`ws://127.0.0.1:${port}/bridge`, { headers: sent })
  const outcome = await new Promise((resolve) => {
    socket.on('open', () => resolve(200))
    socket.on('unexpected-response', (_, response) => resolve(response.statusCode))
    socket.on('error', () => {})
  })
  socket.terminate()
  expect(outcome).toBe(expected)
})
