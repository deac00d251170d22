import { QueryClientProvider } from '@tanstack/react-query'
import { act, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { queryClient } from '../client/queryClient'
import { renderHook } from '../testing/render'
import type { ShownFilm, WantedFrame } from './shownFilms'
import { useVideoFrames } from './videoFrames'

vi.stubGlobal('api', {
  fs: { stat: async () => ({ size: 1, mtime: 0 }) },
  mediaUrl: (path: string) => path,
})

/** The thread that makes pictures, with what it was asked for last. */
let thread: FakeWorker
class FakeWorker {
  onmessage?: (message: { data: string }) => void
  wanted: WantedFrame[] = []
  constructor() {
    thread = this
  }
  postMessage(request: string) {
    const [films] = JSON.parse(request).args as [ShownFilm[]]
    this.wanted = films.flatMap(({ wanted }) => wanted)
  }
  /** Of the frame at this time. */
  send(time: number, picture: string) {
    // The key comes from the latest request, so only a time that was asked for last can be
    // answered.
    const key = this.wanted.find((frame) => frame.time === time)?.key
    const data = JSON.stringify({ call: 'frame', id: 0, args: [{ key, picture }] })
    return act(async () => this.onmessage?.({ data }))
  }
}
vi.stubGlobal('Worker', FakeWorker)

test('pictures are made once, where the user looks first, and stand in for closer ones', async () => {
  const strip = await renderHook(
    () => {
      const [wanted, want] = useState({ step: 8, first: 0, end: 4, seen: 2 })
      return { want, pictures: useVideoFrames('/film.mp4', wanted) }
    },
    ({ children }) => <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>,
  )
  const isAsked = (...times: number[]) =>
    expect.poll(() => thread?.wanted.map(({ time }) => time)).toEqual(times)
  // Each time is the middle of a step: with steps of 8, numbers 0 to 3 give 4, 12, 20 and 28, and
  // number 2 is seen first.
  await isAsked(20, 28, 4, 12)
  await thread.send(20, 'at 20 s')
  await thread.send(28, '') // a damaged place

  await act(async () => strip.current.want({ step: 4, first: 4, end: 8, seen: 4 }))
  await isAsked(18, 22, 26, 30)
  await thread.send(22, 'at 22 s')
  // Number 4 now spans 16 to 20 s and wants 18, so the picture at 20 s stands in.
  expect(strip.current.pictures).toEqual([...['at 20 s', 'at 22 s', undefined, undefined]])

  await act(async () => strip.current.want({ step: 8, first: 0, end: 4, seen: 0 }))
  await isAsked(4, 12)
})
