/*
 * Runs the push handlers against the real service on a local port, with a recording desktop and a
 * fake window. Before each test a new folder receives the device's secret, and the service a
 * session with the matching token. Tests post notifications over HTTP and compare what the host
 * notified on the desktop and sent to the window. Two later tests put a bare WebSocket sender in
 * place of the service, to control what the device receives.
 */
import { once } from 'node:events'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { type WebSocket, WebSocketServer } from 'ws'
import { startService } from '../../../service/service'
import { digestOf } from '../../../service/session'
import { signedInState } from '../../../service/signedInState'
import { newAccount } from '../../../service/state'
import { recordingDesktop } from '../../../tests/support/recordingDesktop'
import { PushReceiver } from './PushReceiver'
import { registerPushHandlers } from './push'

const config = {
  apiKey: '',
  appId: '',
  messagingSenderId: '',
  vapidKey: '',
  projectId: 'quorvane-this-computer',
}
const secret = 'the secret of this device, long enough'
/**
 * What a start is expected to answer as long as the stored secret is in use.
 */
const token = digestOf(secret)

let folder: string
let stateFile: string
/** What the service keeps. */
let kept: string
let service: Awaited<ReturnType<typeof startService>>
beforeEach(async () => {
  // Keeps the output quiet; a test below also looks for a message in the spy on `warn`.
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue()
  folder = await mkdtemp(join(tmpdir(), 'push-'))
  stateFile = join(folder, 'push-receiver.json')
  await writeFile(stateFile, JSON.stringify({ credentials: { secret } })) // in the clear, as it was
  const state = signedInState(newAccount('Lan'), 'session')
  const push = { token, waiting: [] }
  // The session knows the device from the outset, so messages can be posted before a host has
  // connected.
  kept = JSON.stringify({ ...state, sessions: state.sessions.map((one) => ({ ...one, push })) })
  service = await openService(0)
})
afterEach(async () => {
  await service.stop()
  await rm(folder, { recursive: true })
})

const openService = (port: number) =>
  startService({
    resourcesDir: folder,
    publishedDir: folder,
    kept: {
      folder,
      port,
      // The state lives in a variable of the test, so a service that is started again goes on with
      // what the stopped one had written.
      read: async () => kept,
      write: async (_, text) => {
        kept = text
      },
    },
  })

/** What a host does with push messages, on the same data folder as any other of this test. */
function startHost(pushAddress = service.address) {
  const { desktop, callsOf } = recordingDesktop()
  const sent: [string, unknown][] = []
  const window = {
    show: async () => void sent.push(['shown', null]),
    send: (event: string, payload: unknown) => sent.push([event, payload]),
  }
  const quit = new AbortController()
  // Quitting destroys the receiver, which would otherwise go on trying to reconnect after the
  // test.
  onTestFinished(() => quit.abort())
  const handlers = registerPushHandlers({
    desktop,
    pushAddress,
    quitting: quit.signal,
    window: window as never,
    folders: { appDataDir: folder } as never,
  })
  return {
    start: () => handlers['push:start'](config),
    stop: handlers['push:stop'],
    quit: () => quit.abort(),
    sent,
    notified: () => callsOf('notify'),
  }
}

async function post(path: string, body: object) {
  const { ok } = await fetch(`${service.address}/server/${path}`, {
    method: 'POST',
    headers: { Authorization: 'Bearer session', Connection: 'close' },
    body: JSON.stringify(body),
  })
  expect(ok).toBe(true)
}
const notify = (title: string, more = {}) => post('notifications', { title, ...more })
/** As the page does with the token that it gets. */
const register = (token: string | null) => post('push/token', { token })

type Step = 'start' | 'stop' | 'quit' | 'connected'
/**
 * The first is posted once the steps are done, the second after another host has started on the
 * same folder.
 */
const [early, late] = ['Xin chào', 'Lần nữa']
/**
 * After a stop the secret is a new random one, so its token can't be known beforehand.
 */
const newToken = expect.any(String)

// Each row has the steps, the answer of each start, the number of receivers left, and the titles
// that both hosts show together. A stop removes the stored secret, so the next host is another
// device and doesn't get the early message. A quit leaves the secret in place, so there the early
// message still arrives at the next host.
test.each<[Step[], (string | null)[], number, string[]]>([
  [['start'], [token], 1, [early, late]],
  [['start', 'start'], [null, token], 1, [early, late]],
  [['start', 'connected', 'start'], [token, token], 1, [early, late]],
  // What waits for a user who has signed out is not for the next one.
  [['start', 'stop'], [null], 0, [late]],
  [['start', 'connected', 'stop'], [token], 0, [late]],
  [['stop', 'start', 'stop', 'start', 'start'], [null, null, newToken], 1, [early, late]],
  [['start', 'quit'], [null], 0, [early, late]],
  [['quit', 'start'], [null], 0, [early, late]],
])('%j leaves one receiver or none, and a message arrives once', async (...given) => {
  const [steps, tokens, left, titles] = given
  const connect = vi.spyOn(PushReceiver.prototype, 'connect')
  const destroy = vi.spyOn(PushReceiver.prototype, 'destroy')
  const host = startHost()
  const starts: Promise<string | null>[] = []
  // Starts aren't awaited here, so the next step comes while the state is still being read. With
  // 'start', 'start' the first one is overtaken and answers null. The step 'connected' waits for
  // the latest start instead.
  for (const step of steps) {
    if (step === 'start') starts.push(host.start())
    else if (step === 'connected') await starts.at(-1)
    else host[step]()
  }
  expect(await Promise.all(starts)).toEqual(tokens)
  // The spies still run the real methods and record the receiver of each call, so these are the
  // ones that connected and weren't destroyed.
  const receivers = connect.mock.contexts.filter((one) => !destroy.mock.contexts.includes(one))
  expect(receivers).toHaveLength(left)

  // With no receiver left, the session keeps the token that it was given before the test.
  if (left) await register((await starts.at(-1)) ?? null)
  await notify(early)
  await expect.poll(host.notified).toHaveLength(left)
  host.quit()
  const next = startHost()
  await register(await next.start())
  await notify(late)
  // Posted last, so the early message, if the next host gets it, has been shown by then.
  await expect.poll(() => next.notified().at(-1)?.[0]).toBe(late)
  // Taken from both hosts, so a message shown by each of them would appear twice in the list.
  expect([...host.notified(), ...next.notified()].map(([title]) => title)).toEqual(titles)
})

test('keeps the last hundred ids, and its secret protected', async () => {
  const host = startHost()
  await host.start()
  for (let count = 1; count <= 120; count++) await notify(`${count}`)
  await expect.poll(host.notified).toHaveLength(120)
  const stored = await readFile(stateFile, 'utf8')
  // The file began with the secret in the clear; the first save has replaced it by the protected
  // form.
  expect(stored).not.toContain(secret)
  const ids = host.sent.map(([, payload]) => (payload as { notificationId: string }).notificationId)
  // Of 120 messages these are the ids of numbers 21 to 120, the oldest first.
  expect(JSON.parse(stored).persistentIds).toEqual(ids.slice(-100))
})

test('after a long absence only the latest ones are shown', async () => {
  // Nobody is connected yet, so all seven wait at the service. The handlers set no limit
  // themselves: the cut to the latest five comes from the service.
  for (let count = 1; count <= 7; count++) await notify(`${count}`)
  const host = startHost()
  await host.start()
  await expect.poll(host.notified).toHaveLength(5)
  expect(host.notified().map(([title]) => title)).toEqual(['3', '4', '5', '6', '7'])
})

test('connects again by itself after a break, and shows nothing twice', async () => {
  const host = startHost()
  await host.start()
  await notify('Trước đó')
  await expect.poll(host.notified).toHaveLength(1)
  await service.stop()
  // On the same port, because the receiver keeps trying the address that it was made with.
  service = await openService(Number(new URL(service.address).port))
  await notify('Trong lúc mất kết nối')
  await expect.poll(() => host.notified().at(-1)?.[0]).toBe('Trong lúc mất kết nối')
  // The message from before the break isn't shown again after the new connection.
  expect(host.notified()).toHaveLength(2)
})

test('a click brings the window forward, then opens the notification', async () => {
  const host = startHost()
  await host.start()
  await notify('Có bản mới', { body: 'Xem ngay', link: '/settings' })
  await expect.poll(host.notified).toEqual([['Có bản mới', 'Xem ngay', expect.any(Function)]])
  const payload = {
    title: 'Có bản mới',
    body: 'Xem ngay',
    link: '/settings',
    notificationId: expect.any(String),
  }
  expect(host.sent).toEqual([['push:received', payload]])
  // The third argument of a desktop notification is what runs on a click.
  const [, , click] = host.notified()[0] as [string, string, () => Promise<void>]
  await click()
  // The window is awaited first, so the page is told to open the notification only once it is
  // shown.
  expect(host.sent.slice(1)).toEqual([
    ['shown', null],
    ['push:open', payload],
  ])
})

/** A sender of the test's own, and the devices that have connected to it. */
async function startSender(options: { autoPong?: boolean } = {}) {
  const sender = new WebSocketServer({ port: 0, host: '127.0.0.1', ...options })
  // Closing the server alone would leave its connected sockets open.
  onTestFinished(() => {
    for (const socket of sender.clients) socket.terminate()
    sender.close()
  })
  const devices: WebSocket[] = []
  sender.on('connection', (socket) =>
    socket.once('message', () => {
      // A device counts only after its first message, the hello. The token sent back is what lets
      // its start finish.
      devices.push(socket)
      socket.send('{"token":"t"}')
    }),
  )
  await once(sender, 'listening')
  return { address: `http://127.0.0.1:${(sender.address() as AddressInfo).port}`, devices }
}

test('a connection on which nothing answers any more is made anew', async () => {
  const { address, devices } = await startSender({ autoPong: false })
  // Only these two are faked, so that the real sockets go on working while the clock is moved by
  // hand.
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  await startHost(address).start()
  const connectedAfter = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return devices.length
  }
  // The ping at 30 seconds gets no answer, which is noticed at the next one, at 60 seconds. Until
  // then there is one connection.
  expect(await connectedAfter(59)).toBe(1)
  // Each poll moves the clock by another second: one reaches the 60 seconds, and a later one the
  // wait of a second before the new attempt.
  await expect.poll(() => connectedAfter(1)).toBe(2)
})

test('a sender that sends anything does no harm', async () => {
  const { address, devices } = await startSender()
  const host = startHost(address)
  expect(await host.start()).toBe('t')
  const message = { persistentId: '1' }
  for (const odd of [
    'no JSON',
    'null',
    '[]',
    JSON.stringify({ notification: { title: 'without an id' } }),
    JSON.stringify(message),
    JSON.stringify({ ...message, notification: 'text', data: [1] }),
    JSON.stringify({ ...message, notification: { title: ' ' }, data: { title: '\n' } }),
    JSON.stringify({ ...message, notification: { title: 5 }, data: { title: ' a ', link: {} } }),
  ]) {
    devices[0]?.send(odd)
  }
  // Only the last message has a usable title. Its 5 is no text, so the title of `data` is taken,
  // with its spaces kept; the link is an object and becomes null.
  const payload = { title: ' a ', body: '', notificationId: null, link: null }
  await expect.poll(() => host.sent).toEqual([['push:received', payload]])
  expect(console.warn).toHaveBeenCalledWith(
    expect.stringContaining('[push] tin không có tiêu đề, bỏ qua'),
  )
})

test('a sender out of reach is no failure of the page', async () => {
  await service.stop()
  // The failed connection is logged by the handlers and answered as null, so the caller has no
  // error to catch.
  expect(await startHost().start()).toBeNull()
})
