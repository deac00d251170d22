/*
 * Checks that a writer killed in the middle of its work leaves its JSON files whole. The fixture
 * is bundled once into a temporary folder, so that plain Node can run it; five lanes then start
 * and kill it side by side, each with a project and a data folder of its own. After each kill the
 * files are parsed, and at the end of a lane its leftover temporary files are counted.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { ManagedRuntime } from 'effect'
import { build } from 'vite'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ProjectManager } from './ProjectManager'

let folder: string
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'killed-writer-'))
  await build({
    configFile: false,
    logLevel: 'error',
    ssr: { noExternal: true },
    build: {
      ssr: join(import.meta.dirname, 'killedWriter.fixture.ts'),
      outDir: folder,
      emptyOutDir: false,
      rolldownOptions: { output: { entryFileNames: 'writer.mjs' } },
    },
  })
})
afterAll(() => rm(folder, { recursive: true, force: true }))

/** Kills one writer after the other in the same project, and reads what each of them left. */
async function killWriters(lane: number, kills: number) {
  const appDataDir = join(folder, `data-${lane}`)
  const store = ManagedRuntime.make(ProjectManager.layer(appDataDir))
  const project = await store.runPromise(
    ProjectManager.use(({ createProject }) => createProject('Clips', join(folder, `${lane}`))),
  )
  const projectDir = project.dir ?? ''
  for (let kill = 0; kill < kills; kill++) {
    const args = [join(folder, 'writer.mjs'), appDataDir, projectDir, project.id]
    const writer = spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'inherit'] })
    const ended = once(writer, 'exit')
    // The fixture prints only after its first full round, so the files exist by now and the kill
    // falls into a later rewrite.
    await once(writer.stdout, 'data')
    await sleep(Math.random() * 10)
    writer.kill('SIGKILL')
    await ended
    for (const file of [
      join(appDataDir, 'storage', 'projects.json'),
      join(projectDir, 'project.json'),
      join(projectDir, 'media-pool.json'),
      join(projectDir, 'workflow.json'),
      join(projectDir, '.drafts', 'scene.json'),
    ]) {
      JSON.parse(await readFile(file, 'utf8'))
    }
  }
  // Looks only at the top of the project folder, not into .drafts or the data folder.
  return (await readdir(projectDir)).filter((name) => name.endsWith('.tmp') && name !== '.tmp')
}

test('a hundred kills during writes leave every file readable, and no pile of leftovers', async () => {
  const leftovers = await Promise.all([1, 2, 3, 4, 5].map((lane) => killWriters(lane, 20)))
  // Leftovers that pile up would grow with the 20 kills of a lane; 3 is far below that.
  for (const names of leftovers) expect(names.length).toBeLessThanOrEqual(3)
}, 30_000)
