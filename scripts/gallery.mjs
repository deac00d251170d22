// `npm run gallery`: every control and composite in its states, in the browser, with a host made up.
import { join } from 'node:path'
import { installPackages } from './setUp.mjs'

installPackages()
const { createServer } = await import('vite')
const server = await createServer({
  configFile: join(import.meta.dirname, '../vite.config.ts'),
  server: { open: '/gallery/index.html' },
})
await server.listen()
server.printUrls()
