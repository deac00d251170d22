/*
 * Runs thumbnailOf and the real thread wrapper against a fake Worker, file system and host, so
 * that queue, cache and restart are tested without decoding. A request lands in `asked` under its
 * path, and finish answers it by its id. Cache and thread outlive a single test, so each test uses
 * paths of its own.
 */
import { expect, test, vi } from 'vitest'
import { thumbnailOf } from './thumbnails'

const mtimes = new Map<string, number>()
vi.stubGlobal('api', {
  fs: { stat: async (path: string) => ({ size: 1, mtime: mtimes.get(path) ?? 0 }) },
  mediaUrl: (path: string) => path,
  // The host is the second try when the thread fails, and here it fails too for any path but this
  // one.
  invoke: async (_: string, { path }: { path: string }) => {
    if (path !== '/phone.mov') throw new Error('There is no picture.')
    return new TextEncoder().encode('JPEG')
  },
})

/** The thread that makes pictures. Its latest one, and what that was asked for and hasn't answered. */
let thread: FakeWorker
let asked: Map<string, number>
class FakeWorker {
  onmessage?: (message: { data: string }) => void
  onerror?: (error: { message: string }) => void
  constructor() {
    thread = this
    asked = new Map()
  }
  postMessage(request: string) {
    const { id, args } = JSON.parse(request)
    asked.set(new URL(args[0].url).pathname, id)
  }
  terminate() {}
}
vi.stubGlobal('Worker', FakeWorker)

function finish(path: string, picture?: string) {
  const answer = picture === '' ? { error: {} } : { result: picture ?? `picture of ${path}` }
  const data = JSON.stringify({ reply: asked.get(path), ...answer })
  asked.delete(path)
  thread.onmessage?.({ data })
}
const isAsked = (...paths: string[]) => expect.poll(() => [...asked.keys()]).toEqual(paths)

const stays = new AbortController().signal
/**
 * The file is looked up before the thread is asked, so there is no id to answer until the poll
 * sees the path. For a cached picture this fails, as nothing is asked then.
 */
async function make(path: string, picture?: string) {
  const made = thumbnailOf(path, stays)
  await isAsked(path)
  finish(path, picture)
  return made
}

test('three videos are read at a time, in their order, but for those that nobody waits for', async () => {
  const gone = new AbortController()
  const made = ['/1', '/2', '/3', '/4', '/5', '/6'].map((path) =>
    thumbnailOf(path, path === '/4' ? gone.signal : stays),
  )
  const passedOver = expect(made[3]).rejects.toThrow()
  await isAsked('/1', '/2', '/3')
  gone.abort()
  finish('/2')
  // The slot of /2 goes to /4, which throws on its aborted signal before it asks, and so passes
  // the slot on to /5.
  await isAsked('/1', '/3', '/5')
  await passedOver
  for (const path of ['/1', '/3', '/5']) finish(path)
  await isAsked('/6')
  finish('/6')
  expect(await made[5]).toBe('picture of /6')
})

test('a picture is made once, and anew for another file under the same name', async () => {
  expect(await make('/clip', 'old')).toBe('old')
  expect(await thumbnailOf('/clip', stays)).toBe('old')
  mtimes.set('/clip', 1)
  expect(await make('/clip', 'new')).toBe('new')
})

test('the host makes the picture that the browser can’t', async () => {
  expect(await make('/phone.mov', '')).toBe(`data:image/jpeg;base64,${btoa('JPEG')}`)
  await expect(make('/song.mp4', '')).rejects.toThrow('no picture')
})

test('of 257 pictures the first one made is forgotten', async () => {
  // Indexes 0 to 256 make 257 pictures for a cache of 256, so storing the last one drops /many/0.
  for (let index = 0; index <= 256; index++) await make(`/many/${index}`)
  expect(await thumbnailOf('/many/1', stays)).toBe('picture of /many/1')
  await make('/many/0')
})

test('when the thread ends, another one goes on', async () => {
  const lost = Promise.allSettled(['/a', '/b', '/c'].map((path) => thumbnailOf(path, stays)))
  await isAsked('/a', '/b', '/c')
  // This rejects the calls that are open, and the host has no picture for these paths either.
  thread.onerror?.({ message: 'out of memory' })
  expect((await lost).map(({ status }) => status)).toEqual(['rejected', 'rejected', 'rejected'])
  expect(await make('/d')).toBe('picture of /d')
})
