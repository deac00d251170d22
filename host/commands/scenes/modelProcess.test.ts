/*
 * Runs the model through a job process, as built into `dist`, and checks that it gives scores and
 * leaves no files behind. The folders where a library would usually keep its own are pointed at an
 * empty one, so whatever is written there shows up.
 */
import { mkdtemp, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect } from 'effect'
import { expect, onTestFinished, test, vi } from 'vitest'
import { makeJobProcess } from '../../lib/programs/jobProcess'
import type { AutoShotJobs } from './AutoShotSession'
import { FRAME_BYTES, WINDOW_FRAMES } from './frames'

const root = join(import.meta.dirname, '../../..')

test('a model runs, and its library notes nothing in the folders of the user', async () => {
  const home = await mkdtemp(join(tmpdir(), 'quorvane-home-'))
  onTestFinished(() => rm(home, { recursive: true }))
  for (const name of ['HOME', 'XDG_CACHE_HOME', 'LOCALAPPDATA', 'APPDATA']) vi.stubEnv(name, home)
  // The library is silent by itself where programs are tested.
  const silencers = ['ORT_DISABLE_TELEMETRY', 'CI', 'GITHUB_ACTIONS', 'GITLAB_CI']
  // Undefined takes the variable away, whereas an empty string would leave it set.
  for (const name of silencers) vi.stubEnv(name, undefined)
  onTestFinished(() => void vi.unstubAllEnvs())

  const scores = Effect.gen(function* () {
    const jobs = yield* makeJobProcess<AutoShotJobs>(join(root, 'dist/fixtures/models.mjs'))
    // One whole window of black pictures, the least that makes up a full input.
    return yield* jobs.run('scoreFrames', {
      model: 'hardCuts',
      modelPath: join(root, 'resources/models/v1/autoshot.onnx'),
      frames: new Uint8Array(WINDOW_FRAMES * FRAME_BYTES),
    })
  })
  expect(await Effect.runPromise(Effect.scoped(scores))).not.toEqual([])
  expect(await readdir(home)).toEqual([])
})
