/*
 * Publishes a release from a throwaway git repository, then checks that a running application
 * installs it and that later starts use it. `copyApplication` lays out an application and an older
 * update inside it, `publish` puts version 99.0.0 into the releases folder of `home`, and the test
 * asks for the update through the page of the running program. The order matters: the key pair
 * comes into being in `publish`, so the update can get its public half only afterwards, and the
 * program starts last.
 */
import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { cp, mkdir, mkdtemp, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'
import { connectToPage, headlessArgs, invoke, rootDir } from './support/application'
import { removeFolder } from './support/removeFolder'

/** Publishes a release that only says that it runs. */
async function publish(
  version: string,
  { source, key, to }: Record<'source' | 'key' | 'to', string>,
) {
  const files = {
    'package.json': JSON.stringify({ version }),
    'scripts/setUp.mjs': 'export const setUp = () => {}',
    'scripts/start.cjs': `console.log('${version} runs with', process.argv[2])`,
  }
  await mkdir(join(source, 'resources'), { recursive: true })
  await cp(join(rootDir, 'scripts/release.mjs'), join(source, 'scripts/release.mjs'))
  for (const [path, text] of Object.entries(files)) await writeFile(join(source, path), text)

  // With its output piped, a command that fails throws an error whose message includes what it
  // wrote to stderr, which is where the text expected below can be found.
  const run = (program: string, ...args: string[]) =>
    execFileSync(program, args, { cwd: source, stdio: 'pipe' })
  const commit = () => {
    run('git', 'add', '.')
    run('git', '-c', 'user.name=Lan', '-c', 'user.email=lan@example.com', 'commit', '-m', version)
  }
  const release = () =>
    run('node', 'scripts/release.mjs', `--key=${key}`, `--to=${to}`, '--notes=Faster')
  run('git', 'init')
  commit()
  expect(release).toThrow('Commit the file') // the public half of the new key
  commit()
  release()
}

/** The application of this folder in another one, where updates may be installed. */
async function copyApplication(folder: string) {
  // These are copied, not linked: Node resolves a linked script to its real path, so it would take
  // this folder for its own.
  for (const script of ['start.cjs', 'setUp.mjs', 'run.mjs']) {
    await cp(join(rootDir, 'scripts', script), join(folder, 'scripts', script))
  }
  const shared = ['scripts/build.mjs', 'package.json', 'package-lock.json', 'node_modules']
  for (const path of [...shared, 'common', 'assets', 'resources/models', 'dist/host', 'dist/ui']) {
    // `resources` and `dist` become real folders with links inside, so a release, a key or an
    // update that is written there stays in the copy.
    await mkdir(dirname(join(folder, path)), { recursive: true })
    await symlink(join(rootDir, path), join(folder, path))
  }
}

test.skipIf(process.platform === 'win32')(
  'a published version takes the place of the update that runs, and of later starts',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'quorvane-updates-'))
    onTestFinished(() => removeFolder(folder))
    const home = join(folder, 'home')
    const source = join(folder, 'source')
    const update = join(home, 'dist/updates/50.0.0_a')
    for (const application of [home, update]) await copyApplication(application)
    await writeFile(join(update, '.ready'), '')
    await publish('99.0.0', {
      source,
      key: join(folder, 'key'),
      to: join(home, 'resources/releases'),
    })
    await cp(join(source, 'resources/releaseKey.pem'), join(update, 'resources/releaseKey.pem'))

    const userData = join(folder, 'data')
    const start = () => {
      const program = spawn('node', [join(home, 'scripts/start.cjs'), ...headlessArgs(userData)])
      onTestFinished(() => void program.kill('SIGKILL'))
      // Both begin to listen at once, so neither early output nor the exit can be missed.
      return { program, printed: text(program.stdout), ended: once(program, 'exit') }
    }
    const old = start()
    const { page } = await connectToPage(userData)
    const offered = { available: true, version: '99.0.0', notes: 'Faster', error: null }
    expect(await invoke(page, 'updater:check')).toEqual(offered)
    void invoke(page, 'updater:downloadAndInstall').catch(() => {}) // the page goes with its host
    expect(await old.ended).toEqual([0, null])
    // `process.argv[2]` is the first argument after the script's path, so this also shows that the
    // arguments were handed on.
    const runs = '99.0.0 runs with --headless\n'
    expect(await old.printed).toContain(runs)
    expect(await start().printed).toContain(runs)
  },
)
