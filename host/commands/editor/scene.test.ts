/*
 * Saves and loads an editor scene through the rows, with a real runtime on a temporary folder. One
 * project passes through each state in turn: no scene yet, a saved one, then a damaged file.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { type DesktopRuntime, makeRuntime } from '../../runtime'
import type { Host } from '../room'
import { editorRows } from './rows'

let folder: string
let runtime: DesktopRuntime
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'scene-'))
  const appDataDir = join(folder, 'data')
  runtime = makeRuntime({ appDataDir, resourcesDir: '', downloadDir: '', assetsDir: '' })
})
afterEach(async () => {
  // The runtime ends before its folder is removed from under it.
  await runtime.dispose()
  await rm(folder, { recursive: true, force: true })
})

test("keeps the editor's document, and tells a missing one from a damaged one", async () => {
  const { runPromise: run } = runtime
  const rows = editorRows({ runForPage: run, runToEnd: run } as Host)
  const dir = join(folder, 'data', 'projects', 'default')
  const load = (projectDir: string) => rows.load_editor_scene({ projectDir })
  const scene = { version: 1 as const, projectName: 'Clips', tracks: [], clips: [], assets: [] }

  await mkdir(dir, { recursive: true })
  expect(await load(dir)).toEqual({ status: 'absent' })
  await rows.save_editor_scene({ projectDir: dir, scene })
  expect(await load(dir)).toEqual({ status: 'ok', scene })
  // JSON that breaks off can be read but not parsed, and must not pass for a missing scene.
  await writeFile(join(dir, 'editor', 'scene.json'), '{"version":')
  expect(await load(dir)).toEqual({ status: 'error' })
  // This folder lies above the projects, so the answer is an error and not `absent`.
  expect(await load(folder)).toEqual({ status: 'error' })
})
