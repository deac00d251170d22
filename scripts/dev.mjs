// `npm run dev`: the page reloads as its files change, and the host starts again as its own do.
import { fork } from 'node:child_process'
import { watch } from 'node:fs'
import { join } from 'node:path'
import { setUp } from './setUp.mjs'

await setUp()
const { buildBridge, buildHost } = await import('./build.mjs')
const root = join(import.meta.dirname, '..')

/** @type {import('node:child_process').ChildProcess | undefined} */
let host
let building = false
/** @type {NodeJS.Timeout | undefined} */
let pending

async function restart() {
  if (building) return restartSoon()
  building = true
  try {
    await Promise.all([buildBridge(), buildHost()])
    if (host && host.exitCode === null) {
      host.removeAllListeners('exit')
      host.kill()
      await new Promise((resolve) => host?.once('exit', resolve))
    }
    host = fork(join(root, 'scripts/devHost.mjs'), process.argv.slice(2))
    host.once('exit', () => process.exit())
  } catch (error) {
    console.error(error)
  }
  building = false
}

function restartSoon() {
  clearTimeout(pending)
  pending = setTimeout(restart, 100)
}

for (const folder of ['common', 'host', 'service']) {
  watch(join(root, folder), { recursive: true }, restartSoon)
}
await restart()
