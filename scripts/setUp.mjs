// Runs on a fresh clone, before any package is installed: Node's own modules only.
import { execFileSync, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const root = join(import.meta.dirname, '..')

/** Installs the packages of the lock file when they are missing or older than it. */
export function installPackages() {
  const lock = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex')
  const stampFile = join(root, 'node_modules/.installed-from')
  if (existsSync(stampFile) && readFileSync(stampFile, 'utf8') === lock) return
  console.log('Installing the packages. This takes a minute, the first time only…')
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm'
  const { status } = spawnSync(npm, ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32', // npm is a command file there
    env: { ...process.env, ONNXRUNTIME_NODE_INSTALL: 'skip' },
  })
  if (status !== 0) fail('The packages could not be installed. Is this computer online?')
  writeFileSync(stampFile, lock)
}

export const isOnPath = (/** @type {string} */ program) =>
  (process.env.PATH ?? '').split(delimiter).some((folder) => existsSync(join(folder, program)))

/**
 * Installs Debian packages for the programs that are missing, where this user may; elsewhere says
 * how to.
 * @param {Record<string, boolean>} missing package name, and whether it is missing
 */
export function installPrograms(missing) {
  const packages = Object.keys(missing).filter((name) => missing[name])
  if (packages.length === 0) return
  const command = `apt-get install -y ${packages.join(' ')}`
  if (process.platform !== 'linux' || !isOnPath('apt-get')) {
    fail(`Please install first: ${packages.join(', ')}.`)
  }
  const isRoot = process.getuid?.() === 0
  const sudo = !isRoot && isOnPath('sudo') && spawnSync('sudo', ['-n', 'true']).status === 0
  if (!isRoot && !sudo) fail(`Something is missing. Install it with:\n\n  sudo ${command}\n`)

  console.log(`Installing ${packages.join(', ')}…`)
  const run = (/** @type {string[]} */ ...args) =>
    execFileSync(sudo ? 'sudo' : 'apt-get', sudo ? ['apt-get', ...args] : args, {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  try {
    run('update')
    run('install', '-y', ...packages)
  } catch {
    fail(`The installation failed. Try it by hand:\n\n  ${isRoot ? '' : 'sudo '}${command}\n`)
  }
}

export function checkNodeVersion() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major > 20 || (major === 20 && minor >= 19)) return
  fail(`Node.js ${process.versions.node} is too old. Install version 20.19 or a newer one.`)
}

/** @param {string} message @returns {never} */
function fail(message) {
  console.error(`\n${message}`)
  process.exit(1)
}
