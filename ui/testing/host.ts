import { afterAll, vi } from 'vitest'

// What the page asks the host for while it loads.
Object.assign(globalThis, { api: { serviceAddress: location.origin } })

// The simulated document has no letters to load.
const fonts = Object.assign(new EventTarget(), { load: async () => [] })
Object.defineProperty(document, 'fonts', { value: fonts, configurable: true })

// Test files share the classes of the simulated document, so what one replaced there must be put back.
afterAll(() => {
  vi.restoreAllMocks()
})
