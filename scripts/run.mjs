import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'

export const rootDir = join(import.meta.dirname, '..')

/** @returns {Promise<typeof import('../host/main')>} */
export const builtHost = () => import(new URL('../dist/host/main.js', import.meta.url).href)

/** @returns {Promise<typeof import('../service/service')>} */
export const builtService = () => import(new URL('../dist/host/service.js', import.meta.url).href)

/**
 * Runs the built application until its user ends it, or whoever started it.
 * @param {Partial<Parameters<typeof import('../host/main').startHost>[0]>} [options]
 */
export async function runApplication(options) {
  process.setSourceMapsEnabled(true)
  try {
    const [{ startHost, filesAtRest }, service] = await Promise.all([builtHost(), builtService()])
    const application = await startHost({
      rootDir,
      startedDir: join(process.argv[1] ?? '', '../..'),
      args: process.argv.slice(2),
      service,
      starter: process.env.QUORVANE_STARTER,
      ...options,
    })
    if (!application) console.log('The app is running already; its window has come forward.')
    for (const event of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect']) {
      process.on(event, () => application?.quit())
    }
    const end = await application?.end
    if (end?.startAgain) {
      const failure = await startAgain()
      // An update that fails to start has made way for the version before it.
      process.exit(failure && (await startAgain()))
    }
    // A drive that doesn't answer would keep the process for ever.
    if (!(await filesAtRest())) process.kill(process.pid, 'SIGKILL')
    process.exit()
  } catch (error) {
    await tell(error instanceof Error ? error.message : String(error))
    process.exit(1)
  }
}

/** An installed copy has no terminal; what starts it shows messages too. */
async function tell(/** @type {string} */ message) {
  console.error(message)
  const starter = process.env.QUORVANE_STARTER
  if (!starter) return
  const dialog = spawn(starter, { env: { ...process.env, QUORVANE_MESSAGE: message } })
  await once(dialog, 'exit')
}

/**
 * Runs the same command in a new process. This one waits for its end, as whoever started this one
 * does, and has nothing else to do.
 */
async function startAgain() {
  const again = spawn(process.execPath, [...process.execArgv, ...process.argv.slice(1)], {
    stdio: 'inherit',
  })
  process.on('SIGTERM', () => again.kill()) // a terminal tells both itself
  const [code] = await once(again, 'exit')
  return code
}
