// `npm start`: starts the newest update of the application. Where there is none, that of this folder:
// sets up what is missing, builds what has changed, and runs it.

// All work on files shares these threads, and a drive that stops answering keeps those in use there.
// Node.js reads their number before it loads the first ES module, which is why this file is none.
process.env.UV_THREADPOOL_SIZE ??= '32'

const { spawn } = require('node:child_process')
const { existsSync, readdirSync, renameSync } = require('node:fs')
const { join } = require('node:path')

const updatesDir = join(__dirname, '../dist/updates')

/** @returns {Promise<void>} */
async function start() {
  const update = existsSync(updatesDir) && (await newestUpdate())
  if (update) return startUpdate(update)
  if (existsSync(join(__dirname, 'setUp.mjs'))) {
    const { setUp } = await import('./setUp.mjs')
    await setUp()
  } // else a setup program has installed all of it
  const { runApplication } = await import('./run.mjs')
  await runApplication()
}

/** An update lies in a folder with its version as the beginning of the name. */
async function newestUpdate() {
  const { isNewer } = await import('../common/isNewer.mjs')
  const { version } = require('../package.json')
  return readdirSync(updatesDir)
    .filter((name) => isNewer(name, version) && existsSync(join(updatesDir, name, '.ready')))
    .sort((a, b) => (isNewer(a, b) ? -1 : 1))[0]
}

/**
 * An update that fails at its first start is not started again. Later failures have other reasons,
 * such as a wrong option, and the version before it would fail as well.
 */
async function startUpdate(/** @type {string} */ name) {
  const folder = join(updatesDir, name)
  const hasFailed = (/** @type {number} */ code) => {
    if (code === 0 || existsSync(join(folder, '.started'))) return false
    renameSync(join(folder, '.ready'), join(folder, '.failed'))
    return true
  }
  const ownNode = join(folder, 'node.exe')
  if (!existsSync(ownNode)) {
    console.log(`Starting the update in ${folder}`) // else changes to this folder seem to do nothing
    process.once('exit', (code) => {
      if (!hasFailed(code)) return
      console.error('The update did not start. Start again to use the version before it.')
    })
  } else if (process.env.QUORVANE_UPDATE !== name) {
    const code = await startAgainWith(ownNode, name)
    return hasFailed(code) ? start() : process.exit(code)
  }
  require(join(folder, 'scripts/start.cjs'))
}

/** Answers with the exit code. This process waits, and starts another version if this one can't. */
const startAgainWith = (/** @type {string} */ node, /** @type {string} */ update) =>
  new Promise((resolve, reject) => {
    const env = { ...process.env, QUORVANE_UPDATE: update }
    spawn(node, process.argv.slice(1), { stdio: 'inherit', env })
      .once('error', reject)
      .once('exit', (code) => resolve(code ?? 1))
  }).catch(() => 1)

start()
