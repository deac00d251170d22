import { getRequestListener } from '@hono/node-server'
import { releases } from './releases'
import { createRouter, emptyState } from './router'

/** Gives the router what only Node.js can do: requests from the network, and files. */
export function createListener(resourcesDir: string) {
  const { app, fetch, answerNext } = createRouter(emptyState())
  app.use(releases(resourcesDir))
  const listener = getRequestListener(fetch, {
    overrideGlobalObjects: false, // the application uses them too
    errorHandler: () => new Response(null, { status: 404 }), // for a path with dots in disguise
  })
  return { listener, answerNext }
}
