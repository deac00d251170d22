/*
 * Checks that a tutorial address set for the build adds its folder, once, to the policy.
 */
import { expect, test, vi } from 'vitest'

test('the page may play the tutorials, which come from another host, and nothing else of that', async () => {
  vi.stubEnv('VITE_TUTORIAL_VIDEOS', 'https://videos.example/guides')
  // The module reads the address while it loads, so the stub comes first.
  const { contentSecurityPolicy } = await import('./contentSecurityPolicy')
  const sources = contentSecurityPolicy('http://127.0.0.1:1').split(/[ ;]+/)
  expect(sources.filter((source) => source.includes('videos.example'))).toEqual([
    'https://videos.example/guides/',
  ])
})
