/*
 * Plays the sign-in by device code through with fake sockets, fake service answers and fake time.
 * `answer` lines up what the service says, `wait` starts deviceWait without awaiting it, and a
 * test then fires socket events and moves the clock. What counts in the end is the recorded
 * outcome and whether a session token was stored.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { buildDeviceName, deviceInitiate, deviceWait } from './deviceSignIn'
import { UnreachableError } from './serviceRequest'
import { clearSessionToken, getSessionToken } from './session'

/**
 * Adds itself to `sockets` when built, so a test can reach the one that the code under test
 * opened. close() only notes the call and fires no event; the tests fire events through open, drop
 * and say.
 */
class FakeSocket extends EventTarget {
  closed = false
  sent: string[] = []

  constructor() {
    super()
    sockets.push(this)
  }
  send(text: string) {
    this.sent.push(text)
  }
  close() {
    this.closed = true
  }
  open = () => this.dispatchEvent(new Event('open'))
  drop = () => this.dispatchEvent(new Event('close'))
  say = (data: string) => this.dispatchEvent(new MessageEvent('message', { data }))
}

let sockets: FakeSocket[] = []
const openUrl = vi.fn(async (_: string) => {})
const secrets = { save: async () => {}, clear: async () => {} }
const getDeviceName = vi.fn(async () => 'may-lan')

const json = (answer: object) => async () => Response.json(answer)
const status = (code: number) => async () => new Response(null, { status: code })
const offline = async () => Promise.reject(new TypeError('offline'))
/**
 * Settles only when the request's signal aborts, and then rejects with that signal's reason.
 */
const silent = (_url: string, init?: RequestInit) =>
  new Promise<Response>((_, reject) =>
    init?.signal?.addEventListener('abort', () => reject(init.signal?.reason)),
  )
const pending = json({ status: 'pending' })
const authorized = json({ status: 'authorized', sessionToken: 'secret' })

/** The service gives these answers in turn, and the last one from then on. */
function answer(...answers: ((url: string, init?: RequestInit) => Promise<Response>)[]) {
  const ask = vi.fn(
    (url: string, init?: RequestInit) =>
      (answers.length > 1 ? answers.shift() : answers[0])?.(url, init) as Promise<Response>,
  )
  vi.stubGlobal('fetch', ask)
  return ask
}

beforeEach(async () => {
  // Date.now follows the fake clock too, so the 30-minute deadline can pass at once.
  vi.useFakeTimers()
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  sockets = []
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.stubGlobal('api', { secrets, shell: { openUrl }, platform: 'win32', getDeviceName })
  await clearSessionToken()
})
afterEach(() => vi.useRealTimers())

/** Waits for the approval; what became of it is in the record. */
function wait() {
  const cancel = new AbortController()
  const wait = { cancel, result: undefined as string | undefined }
  // Both outcomes are recorded here, so a rejection is handled even while the test is still moving
  // the clock.
  deviceWait('c0de', cancel.signal).then(
    (token) => {
      wait.result = token
    },
    (error) => {
      wait.result = String(error)
    },
  )
  return wait
}

const MINUTE = 60_000

test('without a socket the service is asked every 3 seconds, whatever else fails', async () => {
  // A drop before the socket has opened counts as refused, so polling starts: pending at 3 s,
  // offline at 6 s, status 500 at 9 s and the token at 12 s. One millisecond earlier there have
  // been three requests and no result.
  const ask = answer(pending, offline, status(500), authorized)
  const waiting = wait()
  sockets[0]?.drop()
  await vi.advanceTimersByTimeAsync(11_999)
  expect([ask.mock.calls.length, waiting.result]).toEqual([3, undefined])
  await vi.advanceTimersByTimeAsync(1)
  expect([waiting.result, getSessionToken()]).toEqual(['secret', 'secret'])
  expect(ask).toHaveBeenCalledWith(
    expect.stringMatching(/\/server\/device\/check\?code=c0de$/),
    expect.objectContaining({ headers: {} }),
  )
})

test('a lost socket is opened again after one look at the code', async () => {
  const ask = answer(pending, authorized)
  const waiting = wait()
  sockets[0]?.open()
  // The first ping goes out on opening, the second after 15 s.
  await vi.advanceTimersByTimeAsync(15_000)
  expect(sockets[0]?.sent).toEqual(['ping', 'ping'])
  sockets[0]?.drop()
  // The drop leads to one check at once, which says pending, and then a pause of 2000 ms before
  // the second socket.
  await vi.advanceTimersByTimeAsync(1999)
  expect([sockets.length, ask.mock.calls.length]).toEqual([1, 1])
  await vi.advanceTimersByTimeAsync(1)
  // 'pong' is not JSON and must be ignored.
  sockets[1]?.say('pong')
  sockets[1]?.say('{"type":"authorized"}')
  await vi.advanceTimersByTimeAsync(0)
  expect(waiting.result).toBe('secret')
  expect(sockets.map(({ closed }) => closed)).toEqual([true, true])
})

test('a socket and a check that get no answer do not hold up the next ones', async () => {
  answer(silent, authorized)
  const waiting = wait()
  // The socket is given up after 15 s, the first check goes out 3 s later and stays silent for 15
  // s, and the next follows after another 3 s. A refused socket is not opened again, so there is
  // just one.
  await vi.advanceTimersByTimeAsync(15_000 + 3000 + 15_000 + 3000)
  expect([sockets.length, waiting.result]).toEqual([1, 'secret'])
})

/**
 * String(error) puts the error's name before its message.
 */
const EXPIRED = 'DeviceCodeExpiredError: Device code expired or denied'

// The number is how many milliseconds the wait must last. With an unknown code the polls at 3000
// and 6000 get pending and then 404. When the token never comes, four pick-ups with three pauses
// of 1500 between them make 4500.
test.each<[string, () => void, (() => Promise<Response>)[], number, string]>([
  ['the user denies it', () => sockets[0]?.say('{"type":"denied"}'), [pending], 0, EXPIRED],
  ['the code is withdrawn', () => sockets[0]?.say('{"type":"cancelled"}'), [pending], 0, EXPIRED],
  ['the code is unknown', () => sockets[0]?.drop(), [pending, status(404)], 6000, EXPIRED],
  [
    'the token never comes',
    () => sockets[0]?.say('{"type":"authorized"}'),
    [pending],
    4500,
    'Error: Device authorization did not complete',
  ],
  [
    'half an hour has passed, at the socket and after it',
    () => setTimeout(() => sockets[0]?.drop(), 10 * MINUTE),
    [pending],
    30 * MINUTE,
    'Error: Device login timed out',
  ],
])('ends when %s', async (_, happens, answers, after, result) => {
  answer(...answers)
  const waiting = wait()
  happens()
  if (after > 0) {
    // Stops one millisecond short, to show that the wait doesn't end too early.
    await vi.advanceTimersByTimeAsync(after - 1)
    expect(waiting.result).toBeUndefined()
  }
  await vi.advanceTimersByTimeAsync(3000)
  expect([waiting.result, getSessionToken()]).toEqual([result, null])
})

test('nobody is signed in after a cancel, even when the approval was on its way', async () => {
  let arrive = (_: Response) => {}
  answer(
    () =>
      new Promise((resolve) => {
        arrive = resolve
      }),
  )
  const waiting = wait()
  sockets[0]?.say('{"type":"authorized"}')
  // Lets the pick-up request go out, so that `arrive` is its resolver before the abort.
  await vi.advanceTimersByTimeAsync(0)
  waiting.cancel.abort()
  // This fetch ignores the signal, so the token arrives although the sign-in was cancelled.
  // deviceWait looks at the signal again before it stores a token.
  arrive(await authorized())
  await vi.advanceTimersByTimeAsync(0)
  expect([waiting.result, getSessionToken()]).toEqual([expect.stringContaining('Abort'), null])
})

test('a code is withdrawn when the page that waits for it ends, and only then', async () => {
  // The cancel request uses up `pending`, which leaves `authorized` for the check after the
  // socket's message.
  const ask = answer(pending, authorized)
  const withdrawn = () => ask.mock.calls.filter(([url]) => url.endsWith('/cancel')).length
  wait()
  dispatchEvent(new Event('pagehide'))
  expect(withdrawn()).toBe(1)
  sockets[0]?.say('{"type":"authorized"}')
  await vi.advanceTimersByTimeAsync(0)
  expect(getSessionToken()).toBe('secret')
  // The listener went away when the wait ended, so this adds no second cancel.
  dispatchEvent(new Event('pagehide'))
  expect(withdrawn()).toBe(1)
})

test('opens the approval page for the chosen provider', async () => {
  // The page already names a provider, which must be replaced and not joined by a second one. As
  // the answer has no manualUrl, that is built from this address's origin.
  const verificationUrl = 'http://127.0.0.1:9/approve?code=c0de&provider=google'
  const ask = answer(json({ code: 'c0de', verificationUrl }))
  const page = 'http://127.0.0.1:9/approve?code=c0de&provider=apple'
  expect(await deviceInitiate('apple', new AbortController().signal)).toEqual({
    code: 'c0de',
    userCode: '',
    verificationUrl: page,
    manualUrl: 'http://127.0.0.1:9/device',
  })
  expect(openUrl).toHaveBeenLastCalledWith(page)
  expect(ask.mock.calls[0]?.[1]?.body).toBe('{"deviceName":"may-lan · Quorvane Desktop (Windows)"}')
})

test.each([
  ['is out of reach', offline],
  ['accepts the request and then says nothing', silent],
  ['is not the one that answers', async () => new Response('<html>Wi-Fi</html>')],
])('says when the service %s', async (_, given) => {
  answer(given)
  const attempt = deviceInitiate('google', new AbortController().signal)
  // Attached before the clock moves, since the rejection may come while it does and would
  // otherwise be unhandled.
  const outcome = expect(attempt).rejects.toBeInstanceOf(UnreachableError)
  await vi.advanceTimersByTimeAsync(15_000)
  await outcome
})

test('a computer that keeps its name is still described', async () => {
  // Fails for one call only; the name then consists of the application and system alone, without
  // the separator.
  getDeviceName.mockRejectedValueOnce(new Error('no name'))
  expect(await buildDeviceName()).toBe('Quorvane Desktop (Windows)')
})
