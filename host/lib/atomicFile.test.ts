import { mkdtemp, readFile, rm, statfs } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import {
  enqueue,
  enqueueWrite,
  lastWritesDone,
  readFileGraceful,
  writeFileAtomic,
} from './atomicFile'

vi.mock('node:fs/promises', async (load) => {
  const real = await load<typeof import('node:fs/promises')>()
  return { ...real, statfs: vi.fn(real.statfs) }
})

test('of the texts that wait only the last is written, and other work keeps its turn', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'atomic-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const file = join(folder, 'file')
  const writeNow = vi.fn((text: string) => writeFileAtomic(file, text))
  const write = (text: string) => enqueueWrite(file, text, writeNow)
  const seen: string[] = []
  const look = () => enqueue(file, async () => void seen.push(await readFile(file, 'utf8')))

  const earlier = [write('1'), write('2'), write('3'), look(), write('4'), write('5')]
  expect(await readFileGraceful(file)).toBe('5')
  await Promise.all([...earlier, look()])
  expect(seen).toEqual(['3', '5'])
  expect(writeNow).toHaveBeenCalledTimes(2)

  // One that has begun can't take up a newer text any more.
  await enqueueWrite(file, '6', (text) => {
    void write('7')
    return writeFileAtomic(file, text)
  })
  expect(await readFileGraceful(file)).toBe('7')
})

test('the end waits for a slow disk as long as it takes, but not for a dead drive', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const never = new Promise<never>(() => {})
  vi.mocked(statfs).mockImplementation((folder) =>
    folder === '/dead' ? never : Promise.reject(new Error('no such folder')),
  )
  let finish = () => {}
  const slow = new Promise<void>((resolve) => {
    finish = resolve
  })
  void enqueue('/dead/file', () => never)
  void enqueue('/slow/file', () => slow)

  const ended = vi.fn()
  const end = lastWritesDone().then(ended)
  await vi.advanceTimersByTimeAsync(300_000)
  expect(ended).not.toHaveBeenCalled()
  finish()
  await end
})
