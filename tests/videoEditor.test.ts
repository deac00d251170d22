import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { EditorScene, SavedAsset } from '../common/editor'
import { invoke, startApplication } from './support/application'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
})
afterAll(() => app.stop())

async function put(path: string, content: string) {
  await mkdir(dirname(path), { recursive: true })
  await writeFile(path, content)
  return path
}

test('what a video uses is copied into its project, and what it no longer uses goes to the trash', async () => {
  const { page, folder } = app
  const { id, dir = '' } = await invoke(page, 'create_project', { name: 'Áo', parentPath: folder })
  const asset: SavedAsset = {
    id: 'film',
    name: 'film.mp4',
    kind: 'video',
    durationSec: 2,
    width: 160,
    height: 90,
    filePath: await put(join(folder, 'phone', 'film.mp4'), 'film'),
  }
  const scene: EditorScene = { version: 1, projectName: '', tracks: [], clips: [], assets: [asset] }
  const sceneFile = await put(join(dir, 'editor', 'scene.json'), JSON.stringify(scene))
  const unused = join(dir, 'editor', 'media', 'removed')
  await put(join(unused, 'old.mp4'), 'old film')

  await signIn(app)
  await page.goto(new URL(`/projects/${id}/scene-workflow`, page.url()).href)
  const copy = join(dir, 'editor', 'media', 'film', 'film.mp4')
  const assets = async () => JSON.parse(await readFile(sceneFile, 'utf8')).assets
  await expect.poll(assets).toEqual([{ ...asset, filePath: copy }])
  expect(await readFile(copy, 'utf8')).toBe('film')
  await expect.poll(() => app.callsOf('trash')).toEqual([[unused]])
})
