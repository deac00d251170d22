// `npm run release`: publishes the last commit as the version that its package.json names.
import { execFileSync, spawnSync } from 'node:child_process'
import { createHash, createPublicKey, generateKeyPairSync, sign } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'

const root = join(import.meta.dirname, '..')
const PUBLIC_KEY = 'resources/releaseKey.pem'

const { values } = parseArgs({
  options: {
    notes: { type: 'string' },
    /** Signs the release. Whoever has it can change the application on every computer. */
    key: { type: 'string', default: join(homedir(), '.quorvane-release-key.pem') },
    /** The folder `releases` of the release host, or one to be copied there. */
    to: { type: 'string', default: join(root, 'resources/releases') },
    /** The folder with `ffmpeg.exe` and `ffprobe.exe`, for those who have a setup program. */
    ffmpeg: { type: 'string' },
  },
})
const folder = resolve(values.to)
const keyFile = resolve(values.key)

if (!existsSync(join(root, PUBLIC_KEY))) makeKeys()
if (!existsSync(keyFile) || committed(PUBLIC_KEY) !== publicHalf()) {
  console.error(
    `Applications accept only releases whose key belongs to their ${PUBLIC_KEY}.\n` +
      `That of the last commit doesn't belong to ${keyFile}.\n` +
      'Commit the file if it is new, or name its key with --key=<file>.',
  )
  process.exit(1)
}

const { version } = JSON.parse(committed('package.json'))
const file = `quorvane-tools-${version}.tar.gz`
mkdirSync(folder, { recursive: true })
git('archive', '--format=tar.gz', `--output=${join(folder, file)}`, 'HEAD')
const windows = await releaseForWindows()
const feed = { version, notes: values.notes, ...signed(file), windows: windows && signed(windows) }
writeFileSync(join(folder, 'latest.json'), JSON.stringify(feed, null, 2))
console.log(`Version ${version} is in ${folder}. It is offered to all older ones.`)

/** Makes the setup program, and answers with the archive that updates what it has installed. */
async function releaseForWindows() {
  const ffmpeg = resolve(values.ffmpeg ?? '')
  const hasFfmpeg = ['ffmpeg.exe', 'ffprobe.exe'].every((name) => existsSync(join(ffmpeg, name)))
  const hasNsis = spawnSync('makensis', ['-VERSION']).status === 0
  if (hasFfmpeg && hasNsis) {
    const { makeWindowsRelease } = await import('./windows/makeWindowsRelease.mjs')
    return makeWindowsRelease({ version, sources: join(folder, file), ffmpeg, to: folder })
  }
  console.log('There is no setup program for Windows, nor an update for those who have used one.')
  if (!hasFfmpeg) console.log('It takes ffmpeg.exe and ffprobe.exe: --ffmpeg=<their folder>')
  if (!hasNsis) console.log('It takes NSIS: sudo apt-get install nsis')
}

function signed(/** @type {string} */ file) {
  const archive = readFileSync(join(folder, file))
  const digest = createHash('sha256').update(archive).digest('hex')
  const signature = sign(null, Buffer.from(`${version} ${digest}`), readFileSync(keyFile))
  return { file, bytes: archive.length, signature: signature.toString('base64') }
}

function makeKeys() {
  if (!existsSync(keyFile)) {
    const { privateKey } = generateKeyPairSync('ed25519')
    const pem = privateKey.export({ type: 'pkcs8', format: 'pem' })
    writeFileSync(keyFile, pem, { mode: 0o600 })
    console.log(`Made the key ${keyFile}. Keep a copy of it where nobody else can read it.`)
  }
  writeFileSync(join(root, PUBLIC_KEY), publicHalf())
}

function publicHalf() {
  return createPublicKey(readFileSync(keyFile)).export({ type: 'spki', format: 'pem' }).toString()
}

function committed(/** @type {string} */ path) {
  const files = git('ls-tree', '--name-only', 'HEAD', path)
  return files && git('show', `HEAD:./${path}`)
}

function git(/** @type {string[]} */ ...args) {
  return execFileSync('git', args, { cwd: root, encoding: 'utf8' })
}
