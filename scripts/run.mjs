import { join } from 'node:path'

export const rootDir = join(import.meta.dirname, '..')

/** @returns {Promise<typeof import('../host/main')>} */
export const builtHost = () => import(new URL('../dist/host/main.js', import.meta.url).href)

/** @returns {Promise<typeof import('../service/service')>} */
const builtService = () => import(new URL('../dist/host/service.js', import.meta.url).href)

/**
 * Runs the built application until its user ends it, or whoever started it.
 * @param {Partial<Parameters<typeof import('../host/main').startHost>[0]>} [options]
 */
export async function runApplication(options) {
  process.setSourceMapsEnabled(true)
  try {
    const [{ startHost }, { startService }] = await Promise.all([builtHost(), builtService()])
    const { address } = await startService({ resourcesDir: join(rootDir, 'resources') })
    const application = await startHost({
      rootDir,
      args: process.argv.slice(2),
      releases: address,
      ...options,
    })
    if (!application) console.log('The application runs already; its window has come forward.')
    for (const event of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect']) {
      process.on(event, () => application?.quit())
    }
    await application?.end
    process.exit()
  } catch (error) {
    console.error(error instanceof Error ? error.message : error)
    process.exit(1)
  }
}
