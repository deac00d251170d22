/*
 * Runs installBookmarkFetch over a plain fetch that records the headers it gets, with a simulated
 * reload in between.
 */
import { expect, test, vi } from 'vitest'

test('each request to the service carries the latest bookmark, also after a reload', async () => {
  vi.doMock('./service', () => ({ API_BASE: 'http://service' }))
  const sent: unknown[] = []
  // One answer for each request, in order. 'foreign' comes from the other address, so the last
  // request must still carry 'b1'.
  const answers = [{ 'x-d1-bookmark': 'b1' }, {}, { 'x-d1-bookmark': 'foreign' }, {}]
  const plainFetch = async (_: string | Request, init?: RequestInit) => {
    sent.push(init && Object.fromEntries(init.headers as Headers))
    return new Response(null, { headers: answers.shift() as HeadersInit })
  }
  const load = async () => {
    // A new module instance has neither the `installed` flag nor the bookmark in memory, so 'b1'
    // can only come from sessionStorage. The plain fetch is put back too, or the old wrapper would
    // be wrapped again.
    vi.resetModules()
    vi.stubGlobal('fetch', plainFetch)
    const { installBookmarkFetch } = await import('./bookmarkFetch')
    installBookmarkFetch()
    installBookmarkFetch()
  }

  await load()
  await fetch('http://service/server/a', { headers: { Accept: 'text/html' } })
  await fetch(new Request('http://service/server/b', { headers: { Accept: 'text/css' } }))
  await fetch('http://elsewhere/c')
  await load()
  await fetch('http://service/server/d')
  expect(sent).toEqual([
    { Accept: 'text/html', 'x-d1-bookmark': 'first-unconstrained' },
    { Accept: 'text/css', 'x-d1-bookmark': 'b1' },
    undefined,
    { 'x-d1-bookmark': 'b1' },
  ])
})
