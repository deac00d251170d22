/*
 * Moves project folders about on disk while the application knows them under their old paths, then
 * brings them back through the page. Projects are made through the page's API, folders are renamed
 * behind its back, and the outcome is read from media-pool.json, the project list and the page.
 * Answers for the folder dialog are queued before the button that opens it is pressed. The steps
 * within a test build on each other.
 */
import { readdir, readFile, rename, writeFile } from 'node:fs/promises'
import { join, relative } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PoolItem } from '../common/videos'
import { invoke, startApplication } from './support/application'
import { dropFiles } from './support/dropFiles'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await signIn(app)
})
afterAll(() => app.stop())

const inFolder = (...path: string[]) => join(app.folder, ...path)
const create = (name: string, parentPath: string) =>
  invoke(app.page, 'create_project', { name, parentPath })
/**
 * Opens the path with a full load, on whatever origin the page has at the time.
 */
const visit = (path: string) => app.page.goto(new URL(path, app.page.url()).href)
const sees = (text: string) => app.page.waitForSelector(`::-p-text(${text})`)

/**
 * The click is sent to the element itself and not to a point on the screen, so something lying
 * over the button does not catch it. The name must be the full accessible name, as in 'Summer
 * Folder not found'.
 */
async function press(text: string) {
  const button = await app.page.waitForSelector(`::-p-aria([name="${text}"][role="button"])`)
  await button?.evaluate((button) => (button as HTMLElement).click())
}

/** The clips in the first pool, with the names of the folders that the user knows. */
async function clips(projectDir: string) {
  const { vOpen } = JSON.parse(await readFile(join(projectDir, 'media-pool.json'), 'utf8'))
  return vOpen.map(({ originalPath }: PoolItem) => relative(app.folder, originalPath))
}

test('a project that was moved, or left the list, comes back with all its files', async () => {
  const { dir = '' } = await create('Summer', inFolder('Shop'))
  await create('Winter', inFolder('Shop'))
  // One clip lies inside the project and one beside it in the parent folder, so finding the
  // project again has to correct both kinds of path.
  const files = [join(dir, 'videos', 'beach.mp4'), inFolder('Shop', 'market.mp4')]
  for (const file of files) await writeFile(file, '')
  const vOpen = files.map((originalPath, index): PoolItem => {
    const item = { id: `clip${index}`, originalPath, fileName: `clip${index}`, previewUrl: '' }
    return { ...item, isSelected: true, normalizeStatus: 'pending', duration: 1 }
  })
  const pools = { vOpen, vBody: [], vEnd: [], aOpen: [], aBody: [], aEnd: [] }
  await invoke(app.page, 'save_pools', { storageDir: dir, pools })

  await rename(inFolder('Shop'), inFolder('Old shop'))
  await visit('/projects')
  await press('Summer Folder not found')
  await sees('The folder of "Summer" was not found')
  // Looking for a missing project must not create its folder anew, or an empty one would take its
  // place.
  expect(await readdir(app.folder)).not.toContain('Shop')

  await rename(inFolder('Old shop'), inFolder('Shop')) // as a drive that is connected again
  await press('Try again')
  await sees('Import media')
  // Empty files cannot be probed, so each clip ends with this mark. Without a match the result is
  // null, which fails the length check and keeps the poll going. The rename that follows must not
  // meet a save still under way.
  const problems = async () =>
    (await readFile(join(dir, 'media-pool.json'), 'utf8')).match(/PROBE_FAILED/g)
  await expect.poll(problems).toHaveLength(2) // nothing more is saved of these clips
  await rename(inFolder('Shop'), inFolder('Old shop'))
  await visit('/projects')
  await press('Summer Folder not found')

  // Without a path this only reads; with one it stores the path first.
  const inStorage = (path?: string) =>
    app.page.evaluate((path) => {
      if (path) localStorage.setItem('quorvane:voice-jobs:test', JSON.stringify([path]))
      return localStorage.getItem('quorvane:voice-jobs:test')
    }, path)
  await inStorage(join(dir, 'voices', 'a.wav'))
  const summer = inFolder('Old shop', 'Summer')
  // The first answer is the folder of another project, which must be turned down, and the second
  // is the right one.
  app.answers.openDialog.push([inFolder('Old shop', 'Winter')], [summer])
  await press('Find the folder')
  await sees('belong to "Summer"')
  await press('Find the folder')
  await sees('Import media')
  // Paths kept in the browser follow the project too: the part up to Summer is replaced, and
  // voices/a.wav stays.
  expect(await inStorage()).toBe(JSON.stringify([join(summer, 'voices', 'a.wav')]))
  const moved = [join('Old shop', 'Summer', 'videos', 'beach.mp4'), join('Old shop', 'market.mp4')]
  expect(await clips(summer)).toEqual(moved)
  const places = (await invoke(app.page, 'list_projects')).map((project) => project.dir)
  // Winter is found as well, although the user pointed to Summer alone.
  expect(places).toEqual([summer, inFolder('Old shop', 'Winter')])

  await visit('/projects')
  await press('Actions: Summer')
  await (await app.page.waitForSelector('[role=menuitem]::-p-text(Delete)'))?.click()
  await press('Remove from list')
  // Winter is the one that remains.
  await app.page.waitForSelector('::-p-text(Projects (1))')
  await press('Create New Project')
  app.answers.openDialog.push([summer])
  await press('Change')
  await press('Open it again')
  await sees('Import media')
  // Leaving the list must not touch the folder, so opening it again brings back the same clips.
  expect(await clips(summer)).toEqual(moved)
})

test('what is done while the folder of the open project is away is there once it is found', async () => {
  const { id, dir = '' } = await create('Autumn', inFolder('Shop'))
  await visit(`/projects/${id}/video-workflow`)
  await press('Got it')
  // Drops an empty file on the first pool, as a user would from the desktop.
  const add = async (name: string) => {
    await writeFile(inFolder(name), '')
    const pool = await app.page.waitForSelector('.react-flow__node[data-id=vOpen]')
    const { x, y } = (await pool?.clickablePoint()) ?? { x: 0, y: 0 }
    await dropFiles(app.page, [inFolder(name)], { x, y })
  }
  await add('before.mp4')
  // The file may not exist yet; the empty text lets the poll try again instead of failing.
  const saved = () => readFile(join(dir, 'media-pool.json'), 'utf8').catch(() => '')
  await expect.poll(saved).toContain('PROBE_FAILED') // nothing more is saved of this clip
  const moved = inFolder('Autumn 2026')
  // The project stays open in the page during this rename, so the next clip is added while its
  // folder is gone.
  await rename(dir, moved)
  await add('after.mp4')
  await sees('What you did last is kept')

  app.answers.openDialog.push([moved])
  await press('Find the folder')
  await sees('Import media')
  // The first clip was saved before the move and the second had no folder to go to, yet both must
  // be in the found one, in the order they were added.
  expect(await clips(moved)).toEqual(['before.mp4', 'after.mp4'])
  // Saving in the meantime must not have created the old folder again.
  expect(await readdir(inFolder('Shop'))).not.toContain('Autumn')
})
