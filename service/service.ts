import { once } from 'node:events'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import sirv from 'sirv'

type Answer = (request: IncomingMessage, response: ServerResponse) => void

/**
 * The online service for one machine: it runs beside the application and speaks only to loopback.
 * So far it hosts the files that the first start downloads.
 */
export async function startService({ resourcesDir }: { resourcesDir: string }) {
  // With `dev`, a file is looked up when it is asked for, so that the start costs nothing.
  const releaseFiles = sirv(resourcesDir, { dev: true, extensions: [] })
  const nextAnswers = new Map<string, Answer[]>()

  const server = createServer((request, response) => {
    const answer = nextAnswers.get(request.url ?? '')?.shift() ?? releaseFiles
    answer(request, response)
  })
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')

  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    /** For tests: answers the next request of a path in place of the service. */
    answerNext(path: string, answer: Answer) {
      nextAnswers.set(path, [...(nextAnswers.get(path) ?? []), answer])
    },
    stop() {
      server.close()
      server.closeAllConnections()
    },
  }
}
