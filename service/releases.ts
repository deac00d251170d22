import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { version } from '../package.json'
import type { Resources } from './options'

/** The files that the first start downloads, and the releases of the application itself. */
export const releases = ({ resourcesDir, publishedDir }: Resources) =>
  new Hono()
    .use('/releases/*', serveStatic({ root: publishedDir }))
    .use(serveStatic({ root: resourcesDir }))
    // Before anything is published, this version is the newest.
    .get('/releases/latest.json', (c) => c.json({ version }))
