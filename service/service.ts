import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Answer } from './router'

/** The online service for one machine: it runs beside the application and speaks only to loopback. */
export async function startService({ resourcesDir }: { resourcesDir: string }) {
  // The application waits for this start, so all that answers is loaded with the first request.
  const load = async () => (await import('./listener')).createListener(resourcesDir)
  let loading: ReturnType<typeof load> | undefined
  const loaded = () => {
    loading ??= load()
    return loading
  }

  const server = createServer(async (request, response) =>
    (await loaded()).listener(request, response),
  )
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')

  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    answerNext: async (path: string, answer: Answer) => (await loaded()).answerNext(path, answer),
    stop() {
      server.close()
      server.closeAllConnections()
    },
  }
}
