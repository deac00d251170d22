// `npm run check`: types, lint and the quick tests. `npm test`: the same, then the application itself.
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { installPackages, setUp } from './setUp.mjs'

const root = join(import.meta.dirname, '..')
const withApplication = process.argv.includes('--app')

installPackages()
run('tsc')
run('biome', 'check', '--error-on-warnings')
if (withApplication) await setUp()
run('vitest', 'run', ...(withApplication ? [] : ['--project=quick', '--project=page']))

function run(/** @type {string} */ program, /** @type {string[]} */ ...args) {
  console.log(`\n> ${[program, ...args].join(' ')}`)
  const windows = process.platform === 'win32'
  const path = join(root, 'node_modules/.bin', program)
  const { status } = spawnSync(windows ? `"${path}.cmd"` : path, args, {
    cwd: root,
    stdio: 'inherit',
    shell: windows,
  })
  if (status !== 0) process.exit(status ?? 1)
}
