import sirv from 'sirv'
import type { Handler } from './LoopbackServer'

/** Serves the page's files, and the page itself for each of its routes, which may look like a file's. */
export function pageFiles(folder: string): Handler {
  const serve = sirv(folder, {
    etag: true,
    // A kept page would bring the scripts of an earlier build, and may ask only the service that was
    // there when it was loaded.
    setHeaders: (response, path) => {
      if (path === '/') response.setHeader('Cache-Control', 'no-store')
    },
  })
  return (request, response) =>
    serve(request, response, () => {
      // Of an earlier build: as a script or a picture, the page would only confuse.
      if (request.url?.startsWith('/assets/')) {
        response.writeHead(404).end()
        return
      }
      request.url = '/'
      serve(request, response)
    })
}
