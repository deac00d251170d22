// The host of `npm run dev`: the built host, with the page served fresh from its sources.
import { join } from 'node:path'
import { createServer } from 'vite'
import { rootDir, runApplication } from './run.mjs'

const vite = await createServer({
  configFile: join(rootDir, 'vite.config.ts'),
  appType: 'spa',
  server: { middlewareMode: true },
})
await runApplication({ page: vite.middlewares })
