// What the page asks the host for while it loads.
Object.assign(globalThis, { api: { serviceAddress: location.origin } })
