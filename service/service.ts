import { createServer, type IncomingMessage, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { onDemand } from './onDemand'
import type { Resources, ServiceOptions } from './options'
import type { Answer } from './router'

/** The online service for one machine: it runs beside the application and speaks only to loopback. */
export async function startService(options: ServiceOptions) {
  const server = await startServer(options.kept.port, async (server) =>
    (await import('./listener')).serveAll(server, options),
  )
  return {
    ...server,
    /** Where it answers in Google's place, and the one certificate to trust there. */
    google: async () => (await server.load()).google(),
    /** What answers in TikTok's place, and where. Its address is for this user's browser only. */
    async tiktok() {
      const { tiktok } = await server.load()
      const { port } = new URL(server.address)
      return { ...tiktok, address: `http://${tiktok.hostname}:${port}` }
    },
    /**
     * What the application opens in its user's browser in place of this address. Other users of the
     * computer ask the service too, and must not get it.
     */
    addressForUser: async (address: string) => (await server.load()).addressForUser(address),
    /** For tests: answers the next request of a path in place of the service. */
    answerNext: async (path: string, answer: Answer) =>
      (await server.load()).answerNext(path, answer),
  }
}

/** Only what is there to download, for an application that uses another service. */
export const startReleases = (resources: Resources) =>
  startServer(0, async (server) => (await import('./listener')).serveReleases(server, resources))

/** By then the application has nothing to do but to wait for its window. */
const LOADED_AFTER_MS = 150

/** The application waits for this start, so all that answers is loaded later. */
async function startServer<Listener extends { close(): void | Promise<void> }>(
  usualPort: number,
  serve: (server: Server) => Promise<Listener>,
) {
  // Long films that the user adds to their Drive may take more than the usual five minutes.
  const server = createServer({ requestTimeout: 0 })
  const { get: load, running } = onDemand(() => serve(server))
  for (const event of ['request', 'upgrade']) {
    server.on(event, (request: IncomingMessage, ...rest) =>
      load().then(
        () => server.emit(event, request, ...rest),
        () => request.socket.destroy(),
      ),
    )
  }
  const port = await listen(server, usualPort).catch(() => listen(server, 0))
  const soon = setTimeout(() => load().catch(() => {}), LOADED_AFTER_MS)
  return {
    address: `http://127.0.0.1:${port}`,
    load,
    async stop() {
      clearTimeout(soon)
      server.close()
      server.closeAllConnections()
      const listener = await running()
      await listener?.close()
    },
  }
}

const listen = (server: Server, port: number) =>
  new Promise<number>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, '127.0.0.1', () => {
      server.off('error', reject)
      resolve((server.address() as AddressInfo).port)
    })
  })
