import { afterAll, vi } from 'vitest'

// What the page asks the host for while it loads.
Object.assign(globalThis, { api: { serviceAddress: location.origin } })

// Test files share the classes of the simulated document, so what one replaced there must be put back.
afterAll(() => {
  vi.restoreAllMocks()
})
