import { serveStatic } from '@hono/node-server/serve-static'

/** The files that the first start downloads. */
export const releases = (resourcesDir: string) => serveStatic({ root: resourcesDir })
