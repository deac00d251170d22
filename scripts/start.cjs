// `npm start`: starts the newest update of the application. Where there is none, that of this folder:
// sets up what is missing, builds what has changed, and runs it.

// All work on files shares these threads, and a drive that stops answering keeps those in use there.
// Node.js reads their number before it loads the first ES module, which is why this file is none.
process.env.UV_THREADPOOL_SIZE ??= '32'

const { existsSync, readdirSync, renameSync } = require('node:fs')
const { join } = require('node:path')

const updatesDir = join(__dirname, '../dist/updates')

async function start() {
  const update = existsSync(updatesDir) && (await newestUpdate())
  if (update) return startUpdate(update)
  const { setUp } = await import('./setUp.mjs')
  await setUp()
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
function startUpdate(/** @type {string} */ name) {
  const folder = join(updatesDir, name)
  console.log(`Starting the update in ${folder}`) // else changes to this folder seem to do nothing
  process.once('exit', (code) => {
    if (code === 0 || existsSync(join(folder, '.started'))) return
    renameSync(join(folder, '.ready'), join(folder, '.failed'))
    console.error('The update did not start. Start again to use the version before it.')
  })
  require(join(folder, 'scripts/start.cjs'))
}

start()
