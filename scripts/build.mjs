import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join, parse } from 'node:path'

const root = join(import.meta.dirname, '..')

/** Builds the page, the bridge script and the host, when their sources have changed. */
export const buildWhatChanged = () => buildWhenChanged('application', 'dist/.built-from')

/** The same for the gallery as tests look at it; `npm run gallery` builds nothing. */
export const buildGalleryWhenChanged = () => buildWhenChanged('gallery', 'dist/gallery/.built-from')

/** The programs that quick tests start. */
export const buildFixturesWhenChanged = () =>
  buildWhenChanged('fixtures', 'dist/fixtures/.built-from')

function buildWhenChanged(
  /** @type {keyof typeof BUILDS} */ what,
  /** @type {string} */ stampPath,
) {
  const stampFile = join(root, stampPath)
  const stamp = sourceStamp()
  if (existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stamp) return
  console.log(`Building the ${what}…`)
  // In a process of its own: the more memory the host has in use, the longer each start of FFmpeg
  // takes, and the build leaves hundreds of megabytes.
  const { status } = spawnSync(process.execPath, [import.meta.filename, what], {
    stdio: 'inherit',
    windowsHide: true,
    env: { ...process.env, NODE_ENV: 'production' }, // whatever a test runner has set
  })
  if (status !== 0) throw new Error(`The ${what} could not be built.`)
  writeFileSync(stampFile, stamp)
}

/** That of the window, and the one that draws titles for videos. */
const PAGES = ['index.html', 'overlay-capture.html']

const buildApplication = () =>
  Promise.all([buildPages(PAGES, 'dist/ui'), buildBridge(), buildHost()])

async function buildPages(/** @type {string[]} */ pages, /** @type {string} */ folder) {
  const { build } = await import('vite')
  const input = pages.map((page) => join(root, 'ui', page))
  return build({
    configFile: join(root, 'vite.config.ts'),
    logLevel: 'warn',
    build: { outDir: join(root, folder), rolldownOptions: { input } },
  })
}

export const buildBridge = () =>
  buildIntoHost({
    build: {
      lib: {
        entry: 'host/shell/bridge/bridge.ts',
        formats: ['iife'],
        name: 'quorvaneBridge',
        fileName: () => 'bridge.js',
      },
    },
  })

/** The host, its worker thread, its processes and the service that runs beside it. */
export const buildHost = () =>
  Promise.all(
    [
      'host/espeak.ts',
      'host/main.ts',
      'host/models.ts',
      'host/tiktok.ts',
      'host/worker.ts',
      'service/service.ts',
    ].map(buildProgram),
  )

/** These look for files of their own beside them, or must be replaceable, as their licence wants it. */
export const SEPARATE = [
  '@echogarden/espeak-ng-emscripten',
  '@napi-rs/keyring',
  'libheif-js',
  'onnxruntime-node',
  'open',
  'piscina',
  'sherpa-onnx-node',
  'trash',
]

/** One file with all that it imports loads several times faster than hundreds of modules. */
const buildProgram = (/** @type {string} */ entry) =>
  buildIntoHost({
    ssr: { noExternal: true, external: SEPARATE },
    build: {
      ssr: entry,
      target: 'node20',
      sourcemap: true,
      rolldownOptions: {
        output: {
          // Without a hash, so that a new build takes the place of the last one.
          chunkFileNames: `${parse(entry).name}/[name].js`,
          // Node.js reads the whole map at the first error, and needs only the positions in it.
          sourcemapExcludeSources: true,
        },
      },
    },
  })

async function buildIntoHost(/** @type {import('vite').InlineConfig} */ config) {
  const { build } = await import('vite')
  return build({
    ...config,
    root,
    envDir: join(root, 'ui'), // the settings that the page is built with
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    build: {
      ...config.build,
      outDir: 'dist/host',
      emptyOutDir: false,
      rolldownOptions: {
        ...config.build?.rolldownOptions,
        checks: { bundlerTimings: false }, // slow computers would be told of them
      },
    },
  })
}

const FIXTURES = [
  'host/espeak.ts',
  'host/killedWriter.fixture.ts',
  'host/models.ts',
  'host/shell/killedHost.fixture.ts',
]

async function buildFixtures() {
  const { build } = await import('vite')
  return build({
    root,
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    ssr: { noExternal: true, external: SEPARATE },
    build: {
      ssr: true,
      outDir: 'dist/fixtures',
      rolldownOptions: { input: FIXTURES, output: { entryFileNames: '[name].mjs' } },
    },
  })
}

/** Changes with every source file that is added, removed or written. */
function sourceStamp() {
  const hash = createHash('sha256')
  const files = [
    'package.json',
    'package-lock.json',
    'vite.config.ts',
    'scripts/build.mjs',
    'resources/publishedFiles.json',
  ]
  for (const folder of ['common', 'host', 'service', 'ui', 'assets']) {
    const entries = readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    const sources = entries.filter((entry) => !entry.includes('.test.'))
    files.push(...sources.sort().map((entry) => join(folder, entry)))
  }
  for (const file of files) {
    const { size, mtimeMs } = statSync(join(root, file))
    hash.update(`${file} ${size} ${mtimeMs}\n`)
  }
  return hash.digest('hex')
}

const BUILDS = {
  application: buildApplication,
  gallery: () => buildPages(['gallery/index.html'], 'dist/gallery'),
  fixtures: buildFixtures,
}

if (process.argv[1] === import.meta.filename) {
  await BUILDS[/** @type {keyof typeof BUILDS} */ (process.argv[2])]()
}
