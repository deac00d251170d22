/*
 * Opens project folders that this app didn't write and compares the files before and after. One
 * folder is full of paths and names that lead out of it, and three tools export from it; the other
 * holds drafts with a version above the known one, and its tools are merely opened. One signed-in
 * app serves both tests, each with its own folder below app.folder. The snapshots come from
 * filesIn, so a file that is changed, added or removed shows up as a difference.
 */
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { DRAFT_VERSIONS, type DraftName, draftPlace, isWithin } from '../common/projects'
import { invoke, startApplication } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { stepsOn } from './support/exportWorkflow'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await signIn(app)
})
afterAll(() => app.stop())

/**
 * A function, because app has no value until beforeAll has run.
 */
const projectDir = () => join(app.folder, 'received')
/** The user's own folder, which lies beside that of the project. */
const own = (name: string) => join(app.folder, 'own', name)
const ownFilms = ['film.mp4', 'clip-scene-001.mp4', 'clip-scene-009.mp4', '.film.mp4']

/** What is in all files of a folder, by their paths. */
async function filesIn(folder: string) {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const paths = entries
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name))
  // Latin-1 gives each byte a character of its own, so films and sounds can be compared as strings
  // without loss.
  const files = paths.map(async (path) => [path, await readFile(path, 'latin1')])
  return Object.fromEntries(await Promise.all(files))
}

async function put(file: string, content: unknown) {
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, typeof content === 'string' ? content : JSON.stringify(content))
}

/** A project whose files name those of the user wherever they can. */
async function receiveProject(clip: string, posted: string) {
  const recording = { path: own('Lan.wav'), text: '' }
  const voice = { kind: 'clone', status: 'completed', createdAt: '', updatedAt: '', charCount: 1 }
  // Used as a path two folders below the project, such an id leads to the user's folder:
  // received/a/b/../../../own/film is own/film.
  const poolItem = (name: string) => ({
    id: `../../../own/${name}`,
    originalPath: clip,
    fileName: '',
  })
  const download = { videoId: '1', status: 'downloading', errorCode: null }
  const text = { id: '1', text: 'Sale', startSec: 0, endSec: 1 }
  // The saved names climb out as well: "../../own/film.mp4", taken from received/title-card, is
  // the user's own/film.mp4.
  const files = {
    'project.json': { id: 'p1', name: 'Received', createdAt: 1, updatedAt: 1, dir: posted },
    'media-pool.json': {
      vOpen: [poolItem('film')],
      vBody: [poolItem('clip-scene-001')],
      vEnd: [poolItem('clip-scene-009')],
    },
    '.drafts/batch-settings.json': { count: 1, sectionDurations: { open: 1, body: 1, end: 1 } },
    '.drafts/title.json': {
      version: 1,
      videos: [{ id: '1', path: clip, content: {}, texts: [text] }],
      selectedId: null,
    },
    '.drafts/title-card-names.json': [{ name: '../../own/film.mp4', source: clip }],
    '.drafts/scene.json': {
      version: 1,
      videos: [{ path: clip, edits: { speed: 2 }, baseName: '../../own' }],
    },
    '.drafts/edited-videos-names.json': [{ name: '../../own', source: clip }],
    '.drafts/voice-jobs.json': { jobs: [{ ...voice, id: '1', recording }], deleted: [] },
    '.drafts/tiktok-downloads.json': [{ ...download, id: 'film', savePath: own('1.mp4') }],
  }
  for (const [name, content] of Object.entries(files)) await put(join(projectDir(), name), content)
}

test('a project from somebody else leads to no other file of the user', async () => {
  const { page } = app
  const clip = join(app.folder, 'clip.mp4')
  await ffmpeg('-f', 'lavfi', '-i', 'color=s=90x160:d=1', ...x264, clip)
  for (const name of ownFilms) await put(own(name), name)
  await ffmpeg('-f', 'lavfi', '-i', 'sine=d=1', own('Lan.wav'))
  const before = await filesIn(own('.'))
  // The plan lists a video in posted, the folder that project.json names as its dir. Even so the
  // plan must stay as it is, to the last character.
  const planFile = join(app.userData, 'tiktok-upload-plan.json')
  const posted = join(app.folder, 'posted')
  const plan = JSON.stringify({ entries: [{ videoPath: join(posted, 'film.mp4') }] })
  await put(planFile, plan)
  await mkdir(posted)
  await receiveProject(clip, posted)
  const asked: string[] = []
  // Listens before the project is opened, so that no request of its pages is missed.
  page.on('request', (request) => asked.push(request.url()))

  const { project } = await invoke(page, 'take_up_project', { dir: projectDir() })
  const { press, sees } = stepsOn(page)
  const visit = (tool: string) =>
    page.goto(new URL(`/projects/${project.id}/${tool}`, page.url()).href)
  await visit('title-workflow')
  await press('Export videos')
  await sees('Created 1/1 video')
  await visit('scene-workflow')
  await press('Export videos')
  await sees('Saved 1 video into 1 file')
  await visit('video-workflow')
  await press('Generate 1 Video')
  await sees('Output - 1 video')

  const inProject = (folder: string) => readdir(join(projectDir(), folder))
  // The new files are named after clip.mp4, not by the names that were saved with the drafts.
  expect(await inProject('title-card')).toEqual(['clip-title-card.mp4'])
  expect(await inProject('edited-videos/clip')).toEqual(['clip-scene-001.mp4'])
  expect(await filesIn(own('.'))).toEqual(before)
  expect(await readFile(planFile, 'utf8')).toBe(plan)
  const trashed = app.callsOf('trash').map(String)
  // Keeps the paths outside the project: whatever went to the trash must have come from inside it.
  expect(trashed.filter((path) => !isWithin(projectDir(), path))).toEqual([])
  expect(asked.filter((address) => address.includes('/uploads/'))).toEqual([])
})

test('what a newer version has saved in a project waits for it, and each tool says so', async () => {
  const { page } = app
  const dir = join(app.folder, 'newer')
  await put(join(dir, 'project.json'), { id: 'p2', name: 'Newer', createdAt: 1, updatedAt: 1 })
  for (const name of Object.keys(DRAFT_VERSIONS) as DraftName[]) {
    // One above the version that this app knows, which makes it a draft of a newer app.
    const draft = { version: DRAFT_VERSIONS[name] + 1, later: name }
    await put(join(dir, `${draftPlace(name)}.json`), draft)
  }
  const { project } = await invoke(page, 'take_up_project', { dir })
  // Taken after take_up_project, so that a change made by taking the project up doesn't count, but
  // one made by opening a tool does.
  const before = await filesIn(dir)

  const address = `/projects/${project.id}/`
  await page.goto(new URL(`${address}video-workflow`, page.url()).href)
  const links = `[data-slot=sidebar-menu-button][data-href^="${address}"]`
  await page.waitForSelector(links)
  const tools = await page.$$(links)
  expect(tools).toHaveLength(7)
  for (const tool of tools) {
    await tool.evaluate((link) => (link as HTMLElement).click())
    const name = await tool.evaluate(({ textContent }) => textContent)
    // The heading carries the name of the tool, so each round waits for its own page and isn't
    // content with the one before.
    await page.waitForSelector(`h1::-p-text(Update the app to continue with "${name}")`)
  }
  await page.goto(new URL('/projects', page.url()).href) // ends the work in the project
  await page.waitForSelector('::-p-text(Newer)')
  expect(await filesIn(dir)).toEqual(before)
})
