/*
 * Runs a copy of `start.cjs` in a child process, in a temporary folder whose `setUp.mjs` and
 * `run.mjs` do next to nothing, so no packages are installed or built. Updates are folders with a
 * small script, and the last line on stdout tells which one ran. What one start learns about an
 * update stays on the disk as marker files, so the order of the starts in a test matters.
 */
import { spawnSync } from 'node:child_process'
import { cp, mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { clearUpdates } from '../host/lib/updates/clearUpdates'

let folder: string
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-start-'))
  for (const file of ['scripts/start.cjs', 'common/isNewer.mjs']) {
    await cp(join(import.meta.dirname, '..', file), join(folder, file))
  }
  await writeFile(join(folder, 'package.json'), '{ "version": "0.9.0" }')
  await writeFile(join(folder, 'scripts/setUp.mjs'), 'export const setUp = () => {}')
  const run = "export const runApplication = () => console.log('its own')"
  await writeFile(join(folder, 'scripts/run.mjs'), run)
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => rm(folder, { recursive: true })
})

async function addUpdate(name: string, { script = `console.log('${name}')`, ready = true } = {}) {
  const update = join(folder, 'dist/updates', name)
  await mkdir(join(update, 'scripts'), { recursive: true })
  await writeFile(join(update, 'scripts/start.cjs'), script)
  if (ready) await writeFile(join(update, '.ready'), '')
}

/** The last line that is printed. */
const start = () =>
  spawnSync(process.execPath, [join(folder, 'scripts/start.cjs')], { encoding: 'utf8' })
    .stdout.trim()
    .split('\n')
    .at(-1)

// Neither 0.8.0 nor 0.9.0 is newer than the folder's own 0.9.0. Later, 0.10.0 beats 0.9.1 because
// numbers are compared and not text, a beta comes before its release, and 0.12.0 is passed over
// without `.ready`.
test('the newest version that is ready starts', async () => {
  await addUpdate('0.8.0_a')
  await addUpdate('0.9.0_b')
  expect(start()).toBe('its own')
  await addUpdate('0.9.1_c')
  await addUpdate('0.10.0_a')
  await addUpdate('0.11.0-beta.2_c')
  await addUpdate('0.11.0_B')
  await addUpdate('0.12.0_a', { ready: false })
  expect(start()).toBe('0.11.0_B')
})

// The first start renames `.ready` to `.failed` on exit, so the second finds no update. The notice
// about the failure goes to stderr and is not the line read here.
test.each(['process.exit(1)', "throw 'broken'", "import('./missing.mjs')"])(
  'an update whose first start ends with %s makes way for the version before it',
  async (script) => {
    await addUpdate('1.0.0_a', { script })
    expect(start()).toContain('Starting the update')
    expect(start()).toBe('its own')
  },
)

test('an installed copy runs each update with the Node.js that came with it', async () => {
  const saysWhere = "console.log(require('node:path').relative(__dirname, process.execPath))"
  const bringNode = (name: string) =>
    cp(process.execPath, join(folder, 'dist/updates', name, 'node.exe'))
  await addUpdate('1.0.0_a', { script: saysWhere })
  await bringNode('1.0.0_a')
  expect(start()).toBe(join('..', 'node.exe'))

  // What is broken makes way at once, for nobody sees a terminal that says so.
  await addUpdate('1.1.0_a', { script: 'process.exit(1)' })
  await bringNode('1.1.0_a')
  await addUpdate('1.2.0_a')
  await writeFile(join(folder, 'dist/updates/1.2.0_a/node.exe'), 'half a program')
  // One start goes through all three: 1.2.0 can't be spawned, 1.1.0 exits with 1, and 1.0.0 prints
  // its path. The next goes straight to 1.0.0.
  expect(start()).toBe(join('..', 'node.exe'))
  expect(start()).toBe(join('..', 'node.exe'))
})

test('an update that has run is not given up for a wrong option', async () => {
  await addUpdate('1.0.0_a', { script: 'process.exit(1)' })
  // The script exits with 1 both times. It is tried again only if `.started` lies in its folder by
  // then, for otherwise `hasFailed` takes `.ready` away.
  await clearUpdates(join(folder, 'dist/updates'), join(folder, 'dist/updates/1.0.0_a'))
  expect(start()).toContain('Starting the update')
  expect(start()).toContain('Starting the update')
})
