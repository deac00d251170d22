/*
 * Checks that files which are rewritten all the time stay readable when their writer is killed.
 * Five lanes run side by side, each in its own folder with four projects, and each kills five
 * writers one after the other: 5 × 5 × 4 makes the hundred projects. The writer is a built
 * program, so it has to be in dist before this runs.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { ProjectManager } from './commands/projects/ProjectManager'
import { makeRuntime } from './runtime'

const KILLS = 25
const PROJECTS = ['one', 'two', 'three', 'four']
const FILES = ['project.json', 'media-pool.json', 'workflow.json', '.drafts/scene.json']

const writerProgram = join(import.meta.dirname, '../dist/fixtures/killedWriter.fixture.mjs')

let folder: string
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'killed-writer-'))
})
afterAll(() => rm(folder, { recursive: true, force: true }))

async function killWriter(appDataDir: string, signal: AbortSignal) {
  const writer = spawn(process.execPath, [writerProgram, appDataDir], {
    stdio: ['ignore', 'pipe', 'inherit'],
    signal,
    killSignal: 'SIGKILL', // it would write for ever after a test that fails
  })
  // Listened for from the start, since an exit that comes before the listener would be waited for
  // without end.
  const ended = once(writer, 'exit')
  // The writer prints once its first round is complete, so all files exist from then on. One that
  // fails before that ends the wait by its exit.
  await Promise.race([once(writer.stdout, 'data'), ended])
  // A random pause lets the kills hit different moments of a round.
  await sleep(Math.random() * 10)
  writer.kill('SIGKILL')
  await ended
}

/** Kills one writer after the other in the same data, and reads what each of them left. */
async function killWriters(appDataDir: string, kills: number, signal: AbortSignal) {
  const store = makeRuntime({ appDataDir, resourcesDir: '', downloadDir: '', assetsDir: '' })
  const dirs = PROJECTS.map((name) => join(appDataDir, name))
  // The writer works on the projects it finds listed, so they must exist before the first one
  // starts.
  for (const name of PROJECTS) {
    await store.runPromise(
      ProjectManager.use((projects) => projects.createProject(name, appDataDir)),
    )
  }
  for (let kill = 0; kill < kills; kill++) {
    await killWriter(appDataDir, signal)
    const files = dirs.flatMap((dir) => FILES.map((file) => join(dir, file)))
    for (const file of [join(appDataDir, 'storage', 'projects.json'), ...files]) {
      // Throws on a file that is cut off or mixed from two texts, and so fails the test.
      JSON.parse(await readFile(file, 'utf8'))
    }
  }
  // This doesn't look into .drafts, so only three of the four FILES can leave a temporary file
  // here: at most 3 × 4 = 12 names in a lane.
  const left = await Promise.all(dirs.map((dir) => readdir(dir)))
  return left.flat().filter((name) => name.endsWith('.json.tmp'))
}

test('writers killed in a hundred projects leave every file readable and no pile of leftovers', async () => {
  const end = new AbortController()
  // When one lane fails, the others are still running; this kills their writers too.
  onTestFinished(() => end.abort())
  const lanes = ['a', 'b', 'c', 'd', 'e']
  const leftovers = await Promise.all(
    lanes.map((lane) => killWriters(join(folder, lane), KILLS / lanes.length, end.signal)),
  )
  // At most the one temporary file of each file.
  for (const names of leftovers) expect(names.length).toBeLessThanOrEqual(3 * PROJECTS.length)
})
