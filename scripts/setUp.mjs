// Runs on a fresh clone, before any package is installed: Node's own modules only.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, delimiter, dirname, join } from 'node:path'

const root = join(import.meta.dirname, '..')

/** Makes everything ready that the application needs to start: packages, programs and its build. */
export async function setUp() {
  installPackages()
  const { buildWhatChanged } = await import('./build.mjs')
  await buildWhatChanged()
  const { findBrowser } = await (await import('./run.mjs')).builtHost()
  if (needsFfmpeg()) lookWhereItWasInstalled()
  const programs = [...(findBrowser() ? [] : ['chromium']), ...(needsFfmpeg() ? ['ffmpeg'] : [])]
  if (!installPrograms(programs)) {
    fail(
      `Something is missing. Install it with this command, then start again:\n\n  ${installCommand(programs)}\n`,
    )
  }
  installEmojiFont()
}

/** Installs the packages of the lock file when they are missing or older than it. */
export function installPackages() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    fail(`Node.js ${process.versions.node} is too old. Install version 20.19 or a newer one.`)
  }
  const lockFile = readFileSync(join(root, 'package-lock.json'))
  const stamp = createHash('sha256').update(lockFile).digest('hex')
  const stampFile = join(root, 'node_modules/.installed-from')
  if (existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stamp) return
  console.log('Installing the packages. This takes a minute, the first time only…')
  const installed = run('npm ci --no-audit --no-fund --no-update-notifier --loglevel=error', [], {
    cwd: root,
    shell: true, // npm is a command file on Windows
    // Else it fetches the libraries for graphics cards, which are large and not used.
    env: { ...process.env, ONNXRUNTIME_NODE_INSTALL: 'skip' },
  })
  if (!installed) fail('The packages could not be installed. Is this computer online?')
  writeFileSync(stampFile, stamp)
}

/**
 * Without it, titles would have empty boxes instead of emoji; other systems than Debian bring such a
 * font. The application starts all the same, so this is tried only once after each change of the
 * packages.
 */
function installEmojiFont() {
  const triedFile = join(root, 'node_modules/.emoji-tried')
  if (!isOnPath('apt-get') || existsSync(triedFile)) return
  writeFileSync(triedFile, '')
  if (spawnSync('fc-list', [':lang=und-zsye']).stdout?.length) return
  const missing = ['fonts-noto-color-emoji']
  if (installPrograms(missing)) return
  console.log(
    `Emoji in titles are still missing. This installs them:\n\n  ${installCommand(missing)}\n`,
  )
}

/** Installs programs where this user may do so with Debian's tools, and answers whether they are there. */
function installPrograms(/** @type {string[]} */ programs) {
  if (programs.length === 0) return true
  if (!isOnPath('apt-get')) return false
  const isRoot = process.getuid?.() === 0
  if (!isRoot && spawnSync('sudo', ['-n', 'true']).status !== 0) return false

  console.log(`Installing ${programs.join(' and ')}. This can take some minutes…`)
  const apt = (/** @type {string[]} */ ...args) =>
    run(isRoot ? 'apt-get' : 'sudo', [...(isRoot ? [] : ['apt-get']), ...args], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  if (!apt('update')) return false
  // Ubuntu has Chromium under another name.
  const isUbuntu = spawnSync('apt-cache', ['show', 'chromium']).status !== 0
  const packages = programs.map((name) =>
    name === 'chromium' && isUbuntu ? 'chromium-browser' : name,
  )
  // On a new computer, the system is often still installing its own updates.
  return apt('install', '-y', '-o', 'DPkg::Lock::Timeout=600', ...packages)
}

function installCommand(/** @type {string[]} */ programs) {
  const names = programs.join(' ')
  if (process.platform === 'win32') {
    // What finds cuts needs this; the application also starts without it, and then says so.
    const hasRuntime = existsSync(join(process.env.SystemRoot ?? '', 'System32/msvcp140_1.dll'))
    const runtime = hasRuntime ? '' : ` Microsoft.VCRedist.2015+.${process.arch}`
    const packages = names.replace('chromium', 'Google.Chrome').replace('ffmpeg', 'Gyan.FFmpeg')
    // The other source of winget, the store, first has its terms accepted.
    return `winget install --source winget ${packages}${runtime}`
  }
  if (process.platform === 'darwin')
    return `brew install ${names.replace('chromium', 'google-chrome')}`
  if (isOnPath('dnf')) return `sudo dnf install ${names}`
  if (isOnPath('pacman')) return `sudo pacman -S ${names}`
  if (isOnPath('zypper')) return `sudo zypper install ${names}`
  return `sudo apt-get install ${names}`
}

const needsFfmpeg = () => !(isOnPath('ffmpeg') && isOnPath('ffprobe'))

/**
 * A terminal that was open before the command above ran doesn't know the folder of FFmpeg yet. All that
 * this process starts will look there too.
 */
export function lookWhereItWasInstalled() {
  const { PATH, LOCALAPPDATA = '', ProgramFiles = '' } = process.env
  const folders =
    process.platform === 'win32'
      ? [join(LOCALAPPDATA, 'Microsoft/WinGet'), join(ProgramFiles, 'WinGet')].flatMap(ofWinget)
      : ['/opt/homebrew/bin', '/usr/local/bin']
  process.env.PATH = [PATH, ...folders].join(delimiter)
}

/** Without the right to make links, winget leaves programs in the folder of their package. */
function ofWinget(/** @type {string} */ folder) {
  const packages = join(folder, 'Packages')
  const files = existsSync(packages)
    ? readdirSync(packages, { recursive: true, encoding: 'utf8' })
    : []
  const programs = files.filter((file) => basename(file) === 'ffmpeg.exe')
  return [join(folder, 'Links'), ...programs.map((file) => join(packages, dirname(file)))]
}

function isOnPath(/** @type {string} */ program) {
  return (process.env.PATH ?? '')
    .split(delimiter)
    .some((folder) => ['', '.exe'].some((ending) => existsSync(join(folder, program + ending))))
}

/**
 * @param {string} program
 * @param {string[]} args
 * @param {import('node:child_process').SpawnSyncOptions} options
 */
function run(program, args, options) {
  return spawnSync(program, args, { stdio: 'inherit', windowsHide: true, ...options }).status === 0
}

/** @param {string} message @returns {never} */
function fail(message) {
  console.error(`\n${message}`)
  process.exit(1)
}
