import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { version } from '../package.json'

/** The files that the first start downloads, and the releases of the application itself. */
export const releases = (resourcesDir: string) =>
  new Hono()
    .use(serveStatic({ root: resourcesDir }))
    // Before anything is published, this version is the newest.
    .get('/releases/latest.json', (c) => c.json({ version }))
