import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const root = join(import.meta.dirname, '..')
const stampFile = join(root, 'dist/.built-from')

/** Builds the page, the bridge script and the host, when their sources have changed. */
export async function buildWhatChanged() {
  const stamp = sourceStamp()
  if (existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stamp) return
  console.log('Building the application…')
  process.env.NODE_ENV = 'production' // a test that starts the application has set another
  const { build } = await import('vite')
  await Promise.all([
    build({ configFile: join(root, 'vite.config.ts'), logLevel: 'warn' }),
    buildBridge(),
    buildHost(),
  ])
  writeFileSync(stampFile, stamp)
}

export async function buildBridge() {
  const { build } = await import('vite')
  return build({
    root,
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    build: {
      outDir: 'dist/host',
      emptyOutDir: false,
      lib: {
        entry: 'host/shell/bridge/bridge.ts',
        formats: ['iife'],
        name: 'quorvaneBridge',
        fileName: () => 'bridge.js',
      },
    },
  })
}

/** One file with all that it imports loads several times faster than hundreds of modules. */
export async function buildHost() {
  const { build } = await import('vite')
  return build({
    root,
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    // These look for files of their own beside them.
    ssr: { noExternal: true, external: ['@napi-rs/keyring', 'open', 'trash'] },
    build: {
      ssr: 'host/main.ts',
      outDir: 'dist/host',
      emptyOutDir: false,
      target: 'node20',
      sourcemap: true,
    },
  })
}

/** Changes with every source file that is added, removed or written. */
function sourceStamp() {
  const hash = createHash('sha256')
  const files = ['package-lock.json', 'vite.config.ts', 'scripts/build.mjs']
  for (const folder of ['common', 'host', 'ui', 'assets']) {
    if (!existsSync(join(root, folder))) continue
    const entries = readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    files.push(...entries.sort().map((entry) => join(folder, entry)))
  }
  for (const file of files) {
    const { size, mtimeMs } = statSync(join(root, file))
    hash.update(`${file} ${size} ${mtimeMs}\n`)
  }
  return hash.digest('hex')
}
