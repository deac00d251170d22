// The host of `npm run dev`: the built host, with the page served fresh from its sources.
import { join } from 'node:path'
import { createServer } from 'vite'

process.setSourceMapsEnabled(true)
const rootDir = join(import.meta.dirname, '..')
const vite = await createServer({
  configFile: join(rootDir, 'vite.config.ts'),
  appType: 'spa',
  server: { middlewareMode: true },
})
/** @type {typeof import('../host/main')} */
const { startHost } = await import(join(rootDir, 'dist/host/main.js'))
const application = await startHost({
  rootDir,
  args: process.argv.slice(2),
  page: vite.middlewares,
})
await application?.end
process.exit()
