import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'
import {
  cp,
  mkdir,
  mkdtemp,
  readdir,
  readFile,
  rename,
  rm,
  statfs,
  symlink,
  utimes,
  writeFile,
} from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ProjectMeta } from '../../../common/projects'
import { lastWritesDone } from '../../lib/atomicFile'
import { exists, makeFolder } from '../../lib/files'
import { copyOf } from '../../lib/keptRecord'
import { whileAnswering } from '../../lib/whileAnswering'
import { type DesktopRuntime, makeRuntime } from '../../runtime'
import { asTask } from '../../services/TaskState'
import type { Host } from '../room'
import { projectRows } from './rows'

vi.mock('node:fs/promises', async (importOriginal) => {
  const real = await importOriginal<typeof import('node:fs/promises')>()
  return { ...real, statfs: vi.fn(real.statfs), readFile: vi.fn(real.readFile) }
})

let folder: string
let appDataDir: string
let clips: string
let runtime: DesktopRuntime
let rows: ReturnType<typeof projectRows>
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'projects-'))
  appDataDir = join(folder, 'data')
  clips = join(folder, 'clips')
  const folders = { appDataDir, resourcesDir: '', downloadDir: '', assetsDir: '' }
  runtime = makeRuntime(folders)
  const { runPromise: run } = runtime
  rows = projectRows({ runForPage: run, runToEnd: run, folders } as Host)
})
afterEach(async () => {
  vi.useRealTimers()
  vi.mocked(statfs).mockReset()
  vi.mocked(readFile).mockReset()
  await runtime.dispose()
  await lastWritesDone()
  await rm(folder, { recursive: true, force: true })
})

const put = async (file: string, text = '') => {
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, text)
  return file
}
const readJson = async (file: string) => JSON.parse(await readFile(file, 'utf8'))
const registryFile = () => join(appDataDir, 'storage', 'projects.json')
const create = (name: string) => rows.create_project({ name, parentPath: clips })
const list = () => rows.list_projects()

/** Makes every write of the registry fail until the returned function is called. */
async function blockRegistry() {
  const obstacle = `${registryFile()}.tmp`
  await mkdir(obstacle, { recursive: true })
  return () => rm(obstacle, { recursive: true })
}

test('a new project has its folder, and the same record there and in the registry', async () => {
  expect(await list()).toEqual([])
  const project = await create('Summer sale')

  expect(project.dir).toBe(join(clips, 'Summer sale'))
  expect(await list()).toEqual([project])
  expect(await readJson(join(clips, 'Summer sale', 'project.json'))).toEqual(project)
  expect((await readdir(join(clips, 'Summer sale'))).sort()).toEqual([
    '.tmp',
    'normalized',
    'project.json',
    'videos',
  ])
})

test.each([
  ['  ', 'empty', 'Project name cannot be empty'],
  [' a/b ', 'invalid', 'Invalid characters in project name: a/b'],
  ['a..b', 'invalid', 'Invalid characters in project name: a..b'],
  ['a.', 'invalid', 'Project name cannot end with dot or space'],
  ['x'.repeat(256), 'tooLong', 'name too long'],
  ['con.txt', 'reserved', 'Windows keeps this name'],
  ['taken', 'folderExists', 'Folder already exists: '],
  ['Renamed', 'duplicate', 'Project with name "Renamed" already exists'],
])('refuses to create "%s"', async (name, reason, message) => {
  const { id } = await create('taken')
  await rows.rename_project({ projectId: id, newName: 'Renamed' })

  await expect(create(name)).rejects.toMatchObject({
    _tag: 'InvalidInputError',
    reason,
    message: expect.stringContaining(message),
  })
  expect(await list()).toHaveLength(1)
})

test('overlapping changes of the registry lose nothing', async () => {
  const old = await create('old')
  await Promise.all([
    ...['a', 'b', 'c', 'd'].map(create),
    rows.rename_project({ projectId: old.id, newName: 'new' }),
    rows.update_project_timestamp({ projectId: old.id }),
  ])
  expect((await list()).map(({ name }) => name).sort()).toEqual(['a', 'b', 'c', 'd', 'new'])
})

test('a create that failed can be repeated', async () => {
  const unblock = await blockRegistry()
  await expect(create('Clips')).rejects.toMatchObject({ _tag: 'IoError' })
  await unblock()
  await put(clips) // a file where the parent folder should be
  await expect(create('Clips')).rejects.toMatchObject({ _tag: 'IoError' })
  await rm(clips)

  const project = await create('Clips')
  expect(await list()).toEqual([project])
})

// Linux refuses paths of 4096 bytes and more, so here the project folder can be made, but not what
// belongs in it.
test.runIf(process.platform === 'linux')('a half-made project folder is removed', async () => {
  let parent = clips
  while (parent.length < 3900) parent = join(parent, 'x'.repeat(100))
  const name = 'y'.repeat(4090 - parent.length)

  await expect(rows.create_project({ name, parentPath: parent })).rejects.toMatchObject({
    reason: 'tooLong',
  })
  expect(await exists(join(parent, name))).toBe(false)
  expect(await list()).toEqual([])
})

test.runIf(process.platform === 'win32')(
  'refuses a folder in which other programs could not open videos',
  async () => {
    const parentPath = join(clips, 'x'.repeat(100), 'x'.repeat(100))
    const creation = rows.create_project({ name: 'Clips', parentPath })
    await expect(creation).rejects.toMatchObject({ reason: 'folderTooDeep' })
    expect(await list()).toEqual([])
  },
)

test('renaming changes both records and leaves the folder its name', async () => {
  const { id, dir = '' } = await create('old')
  await create('other')
  const rename = (projectId: string, name: string) =>
    rows.rename_project({ projectId, newName: name })

  await rename(id, 'new')
  expect(await readJson(join(dir, 'project.json'))).toMatchObject({ id, name: 'new', dir })
  expect((await list())[0]).toMatchObject({ id, name: 'new', dir })
  await rename(id, 'new')
  await expect(rename(id, 'other')).rejects.toThrow('Project with name "other" already exists')
  await expect(rename('nobody', 'other')).rejects.toThrow('already exists')
  await expect(rename('nobody', 'free')).rejects.toThrow('Project not found: nobody')

  await mkdir(join(dir, 'project.json.tmp')) // no more writing there
  await rename(id, 'newest')
  expect((await list())[0]).toMatchObject({ id, name: 'newest' })
})

test('the time of the last change moves in both records', async () => {
  const { id, dir = '', ...project } = await create('Clips')
  const now = vi.spyOn(Date, 'now').mockReturnValue(project.updatedAt + 5000)
  await rows.update_project_timestamp({ projectId: id })
  await rows.update_project_timestamp({ projectId: 'nobody' })
  now.mockRestore()

  const changed = { id, dir, ...project, updatedAt: project.updatedAt + 5000 }
  expect(await list()).toEqual([changed])
  expect(await readJson(join(dir, 'project.json'))).toEqual(changed)
})

test('deleting removes the folder only when asked to, and only that of the project', async () => {
  const kept = await create('kept')
  const gone = await create('gone')
  const remove = (id: string, deleteFiles: boolean) =>
    rows.delete_project({ projectId: id, deleteFiles })

  await remove('nobody', true)
  expect(await list()).toEqual([kept, gone])
  await remove(kept.id, false)
  await remove(gone.id, true)
  expect(await list()).toEqual([])
  expect(await readdir(clips)).toEqual(['kept'])
})

test('what has taken the place of a project stays when that is deleted', async () => {
  const { id, dir = '' } = await create('Clips')
  await rename(dir, `${dir} 2`)
  await put(join(dir, 'holiday.mp4'))
  await rows.rename_project({ projectId: id, newName: 'Old clips' })
  const deletion = rows.delete_project({ projectId: id, deleteFiles: true })
  await expect(deletion).rejects.toMatchObject({ reason: 'folderReplaced' })
  expect(await readdir(dir)).toEqual(['holiday.mp4'])
  expect(await list()).toHaveLength(1)
  await rows.delete_project({ projectId: id, deleteFiles: false })
  expect([await list(), await readdir(dir)]).toEqual([[], ['holiday.mp4']])
})

test('a folder with another project in it is not deleted', async () => {
  const outer = await create('Outer')
  const { id, dir = '' } = await rows.create_project({ name: 'In', parentPath: outer.dir ?? '' })
  const removeAll = () => rows.delete_project({ projectId: outer.id, deleteFiles: true })
  const refused = { reason: 'folderShared', message: expect.stringContaining('"In"') }
  await expect(removeAll()).rejects.toMatchObject(refused)
  await rows.delete_project({ projectId: id, deleteFiles: false })
  await expect(removeAll()).rejects.toMatchObject(refused)
  expect(await list()).toEqual([outer])

  await rm(dir, { recursive: true })
  await removeAll()
  expect(await readdir(clips)).toEqual([])
})

test.each(['', '.', '..', '../../clips', '/'])(
  'never deletes the files of a project "%s"',
  async (id) => {
    const files = [join(clips, 'a.mp4'), join(appDataDir, 'projects', 'default', 'b.mp4')]
    for (const file of files) await put(file)
    await put(registryFile(), JSON.stringify([{ id, name: 'Odd', createdAt: 0, updatedAt: 0 }]))

    await rows.delete_project({ projectId: id, deleteFiles: true })
    expect(await list()).toEqual([])
    for (const file of files) expect(await exists(file)).toBe(true)
  },
)

test('deleting stops the work in the project first, so that its folder stays away', async () => {
  const { id, dir = '' } = await create('Clips')
  const lateSave = vi.fn(() => rows.cleanup_temp_files({ projectDir: dir }).catch((error) => error))
  const lastWrite = Effect.promise(async () => {
    await put(join(dir, 'videos', 'a.mp4'))
    await lateSave()
  })
  const work = asTask('task', [join(dir, 'videos')], (task) =>
    task.untilCancelled(Effect.ensuring(Effect.never, Effect.delay(lastWrite, 50))),
  )
  const working = runtime.runPromise(work)
  await Promise.all([
    expect(working).rejects.toMatchObject({ _tag: 'CancelledError' }),
    rows.delete_project({ projectId: id, deleteFiles: true }),
  ])
  expect(await exists(dir)).toBe(false)
  expect(lateSave).toHaveResolvedWith(expect.objectContaining({ _tag: 'InvalidInputError' }))
})

test('what a crash left goes when the project is first opened, unless there is work in it', async () => {
  const leftovers = [
    '.tmp/task_1/a.mp4',
    `normalized/video/.${randomUUID()}.mp4`,
    `edited-videos/.${randomUUID()}.mp4.mov`,
  ]
  const files = ['videos/a.mp4', 'videos/.hidden.mp4', '.drafts/scene.json']
  const open = async (name: string) => {
    const project = (await list()).find((project) => project.name === name) ?? (await create(name))
    const dir = project.dir as string
    for (const file of [...leftovers, ...files]) await put(join(dir, file))
    await rows.get_project_dir({ projectId: project.id })
    const left = []
    for (const file of [...leftovers, ...files]) if (await exists(join(dir, file))) left.push(file)
    return left
  }
  expect(await open('Clips')).toEqual(files)
  expect(await open('Clips')).toEqual([...leftovers, ...files])

  const work = asTask('task', [join(clips, 'Busy')], () => Effect.promise(() => open('Busy')))
  expect(await runtime.runPromise(work)).toEqual([...leftovers, ...files])
})

test('a drive that does not answer takes one thread, and holds up no other project', async () => {
  const { id } = await create('Clips')
  clips = join(folder, 'drive')
  const away = [await create('one'), await create('two')]
  const open = (project: { id: string }) => rows.get_project_dir({ projectId: project.id })
  const work = runtime.runPromise(whileAnswering(clips, Effect.never))

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  let answer = () => {}
  const ask = vi.fn((_, reject: () => void) => {
    answer = reject
  })
  vi.mocked(statfs).mockImplementation((path) =>
    String(path).startsWith(clips) ? new Promise(ask) : Promise.reject(),
  )
  const waiting = Promise.allSettled([...away.map(open), work])
  const stats = rows.get_projects_stats()
  await rows.rename_project({ projectId: id, newName: 'Renamed' })
  await open({ id })

  await vi.advanceTimersByTimeAsync(20_000)
  const silent = { status: 'rejected', reason: { _tag: 'SilentFolderError' } }
  expect(await waiting).toMatchObject([silent, silent, silent])
  expect(await stats).toHaveLength(3)
  expect(ask).toHaveBeenCalledTimes(1)

  answer()
  vi.mocked(statfs).mockReset()
  await Promise.all(away.map(open))
})

test('a draft that another program has locked is read as soon as that lets go of it', async () => {
  const { dir: projectDir = '' } = await create('Clips')
  const file = await put(join(projectDir, '.drafts', 'scene.json'), 'text')
  const locked = Object.assign(new Error('EBUSY: resource busy or locked, open'), { errno: -16 })
  const attempts: unknown[] = []
  vi.mocked(readFile).mockImplementation(async (path) => {
    if (path === file && attempts.push(path) < 3) throw locked
    return readFileSync(path as string, 'utf8')
  })
  expect(await rows['draft:load']({ projectDir, name: 'scene' })).toBe('text')
  expect(attempts).toHaveLength(3)
})

test('nothing makes a new folder where that of a project is gone', async () => {
  const { id: projectId, dir = '' } = await create('Clips')
  await rename(dir, join(clips, 'Renamed'))
  await expect(rows.get_project_dir({ projectId })).rejects.toMatchObject({
    reason: 'folderMissing',
  })
  const late = rows['draft:save']({ projectDir: dir, name: 'scene', text: 'late' })
  await expect(late).rejects.toThrow('no such file')
  await expect(rows.cleanup_temp_files({ projectDir: dir })).rejects.toThrow('no such file')
  await expect(makeFolder(join(dir, 'videos'))).rejects.toThrow('no such file')
  expect(await readdir(clips)).toEqual(['Renamed'])
  const missing = { id: projectId, videos: 0, voices: 0, isMissing: true }
  expect(await rows.get_projects_stats()).toEqual([missing])

  await rename(join(clips, 'Renamed'), dir) // as a drive that is connected again
  expect(await rows.get_project_dir({ projectId })).toBe(dir)
  await expect(rows.get_project_dir({ projectId: 'nobody' })).rejects.toThrow(
    'Project not found: nobody',
  )
})

test('a project whose creation was cut short gets its folder when it opens, and only once', async () => {
  const project = await create('Clips')
  const { id: projectId, dir = '' } = project
  await put(registryFile(), JSON.stringify([{ ...project, isUnmade: true }]))
  await rm(dir, { recursive: true })
  expect(await rows.get_project_dir({ projectId })).toBe(dir)
  expect(await readJson(join(dir, 'project.json'))).toEqual(project)

  await rm(dir, { recursive: true })
  await expect(rows.get_project_dir({ projectId })).rejects.toThrow('folder not found')
})

test('a folder is taken up again only as what it is', async () => {
  const { id, dir = '' } = await create('Clips')
  const other = await create('Other')
  const takeUp = (from: string, projectId?: string) =>
    rows.take_up_project({ dir: from, projectId })
  const copy = join(clips, 'Copy')
  await cp(dir, copy, { recursive: true })
  expect(await rows.find_project({ dir: copy })).toBeNull() // the project is where it was
  const refused = { reason: 'otherFolder' }
  await expect(takeUp(copy)).rejects.toMatchObject(refused)
  await expect(takeUp(clips)).rejects.toMatchObject(refused)
  await expect(takeUp(dir, other.id)).rejects.toMatchObject(refused)

  await rows.delete_project({ projectId: id, deleteFiles: false })
  await rows.rename_project({ projectId: other.id, newName: 'Clips' })
  expect(await rows.find_project({ dir })).toMatchObject({ id, name: 'Clips' })
  expect((await takeUp(dir)).project).toMatchObject({ id, name: 'Clips 2', dir })
  expect((await list()).map(({ name }) => name)).toEqual(['Clips', 'Clips 2'])
})

test('a project whose old place another one has taken leaves that one alone', async () => {
  const { id, dir = '' } = await create('Clips')
  await rows['draft:save']({ projectDir: dir, name: 'scene', text: JSON.stringify([dir]) })
  await rows.delete_project({ projectId: id, deleteFiles: false })
  const moved = join(clips, 'Old')
  await rename(dir, moved)
  const successor = await create('Clips')
  expect(await rows.take_up_project({ dir: moved })).toMatchObject({ moves: [] })
  expect((await list()).map((project) => project.dir)).toEqual([successor.dir, moved])
  expect(await rows['draft:load']({ projectDir: moved, name: 'scene' })).toBe(
    JSON.stringify([moved]),
  )
})

test.each([
  ['tiktok-upload-plan.json', 'in the list', true],
  ['tiktok-upload-plan.json.copy', 'in the list', true],
  ['editor-imports.json', 'removed from the list', false],
])('what waits in %s is found where its project is now, %s', async (name, _, isListed) => {
  const { id, dir = '' } = await create('Clips')
  if (!isListed) await rows.delete_project({ projectId: id, deleteFiles: false })
  const moved = join(clips, 'Moved')
  const plan = (projectDir: string) => ({ entries: [{ videoPath: join(projectDir, 'a.mp4') }] })
  const file = await put(join(appDataDir, name), JSON.stringify(plan(dir)))
  await rename(dir, moved)
  await rows.take_up_project({ dir: moved, projectId: id })
  expect(await readJson(file)).toEqual(plan(moved))
})

test('the list knows where the user last worked, without a write for each save', async () => {
  const [one, two] = [await create('one'), await create('two')]
  const now = vi.spyOn(Date, 'now')
  const workIn = async ({ dir = '' }: { dir?: string }, time: number) => {
    now.mockReturnValue(one.createdAt + time)
    await rows['draft:save']({ projectDir: dir, name: 'scene', text: `${time}` })
  }
  const timesIn = (projects: ProjectMeta[]) =>
    projects.map(({ updatedAt }) => updatedAt - one.createdAt)
  await workIn(one, 100_000)
  await workIn(one, 101_000)
  await workIn(two, 102_000)
  await workIn(two, 103_000)
  await rows.get_project_dir({ projectId: one.id }) // a look is no work
  now.mockRestore()
  expect(timesIn(await list())).toEqual([101_000, 103_000])
  expect(timesIn(await readJson(registryFile()))).toEqual([101_000, 102_000])
})

test('data from before there were projects becomes a project, and survives a failure', async () => {
  const migrate = () => rows.migrate_default_project()
  expect(await migrate()).toBeNull()

  const oldPools = await put(join(appDataDir, 'storage', 'media-pool.json'), '{"vOpen":[]}')
  const unblock = await blockRegistry()
  expect(await migrate()).toBeNull()
  expect(await readFile(oldPools, 'utf8')).toBe('{"vOpen":[]}')
  await unblock()

  const project = await migrate()
  expect(project).toMatchObject({ id: 'default', name: 'Default' })
  expect(await list()).toEqual([project])
  const dir = await rows.get_project_dir({ projectId: 'default' })
  expect(dir).toBe(join(appDataDir, 'projects', 'default'))
  expect(await readFile(join(dir, 'media-pool.json'), 'utf8')).toBe('{"vOpen":[]}')
  expect(await exists(oldPools)).toBe(false)
  expect(await migrate()).toBeNull()
})

test.each(['[{"id":', '\0'.repeat(300)])(
  'a damaged registry gives way to its copy; without one, it is told to be lost: %j',
  async (damaged) => {
    const project = await create('Clips')
    await lastWritesDone()
    await put(registryFile(), damaged)
    expect([await list(), await rows['projects:list_lost']()]).toEqual([[project], false])

    await lastWritesDone()
    await rm(copyOf(registryFile()))
    await put(registryFile(), damaged)
    expect(await list()).toEqual([])
    expect(await readFile(`${registryFile()}.damaged`, 'utf8')).toBe(damaged)
    expect(await rows['projects:list_lost']()).toBe(true)
    await create('New')
    expect(await rows['projects:list_lost']()).toBe(false)
    await rows.take_up_project({ dir: project.dir ?? '' })
    expect((await list()).map(({ name }) => name)).toEqual(['New', 'Clips'])
  },
)

test('a damaged entry of the registry takes no other project with it', async () => {
  const project = await create('Clips')
  await put(registryFile(), JSON.stringify([null, { ...project, createdAt: 'soon', pinned: true }]))
  expect(await list()).toEqual([{ ...project, createdAt: 0, pinned: true }])
})

test('works in the folders of projects and in the data folder alone', async () => {
  const clean = (dir: string) => rows.cleanup_normalized_files({ projectDir: dir })
  const { dir = '' } = await create('Clips')
  const clip = await put(join(dir, 'normalized', 'video', 'a.mp4'))
  await clean(dir)
  expect(await exists(clip)).toBe(false)
  expect(await exists(dirname(clip))).toBe(true)

  await clean(join(appDataDir, 'projects', 'default'))
  const refused = { _tag: 'InvalidInputError' }
  await expect(clean(clips)).rejects.toMatchObject(refused)
  await expect(clean(`${appDataDir}-other`)).rejects.toMatchObject(refused)
  await expect(clean(`${appDataDir}/../clips`)).rejects.toThrow('Invalid project directory: ')
})

test('cleaning up leaves the clips while anything in the project works', async () => {
  const { dir = '' } = await create('Clips')
  const clip = await put(join(dir, 'normalized', 'video', 'a.mp4'))
  const clean = Effect.promise(async () => rows.cleanup_normalized_files({ projectDir: dir }))
  await runtime.runPromise(asTask('batch', [dir], () => clean))
  expect(await exists(clip)).toBe(true)
  await runtime.runPromise(clean)
  expect(await exists(clip)).toBe(false)
})

test.skipIf(process.platform === 'win32')(
  'a project from somebody else takes along nothing that its links lead to',
  async () => {
    const { id: projectId, dir = '' } = await create('Clips')
    await rows.delete_project({ projectId, deleteFiles: false })
    const own = await put(join(folder, 'own/video/a.mp4'), 'own')
    const links = {
      '.tmp': '../../own',
      normalized: '../../own',
      output: '../../own',
      'project.json.tmp': '../../own/video/a.mp4',
      a: '.',
      b: '.',
    }
    for (const [name, target] of Object.entries(links)) {
      await rm(join(dir, name), { recursive: true, force: true })
      await symlink(target, join(dir, name))
    }
    await rows.take_up_project({ dir })
    await rows.get_project_dir({ projectId })
    await rows.cleanup_temp_files({ projectDir: dir })
    await rows.cleanup_normalized_files({ projectDir: dir })
    expect(await readFile(own, 'utf8')).toBe('own')
    expect(await readdir(join(dir, 'videos'))).toEqual([])
  },
)

test('a project under a folder with two dots in its name is usable', async () => {
  clips = join(folder, 'clips..2024')
  const { dir = '' } = await create('Clips')
  await rows.cleanup_temp_files({ projectDir: dir })
})

test('copies a file into the project, and nowhere else', async () => {
  const { dir = '' } = await create('Clips')
  const source = await put(join(folder, 'a.mp4'), 'new')
  const copy = (from: string, subfolder: string) =>
    rows.copy_file_to_project({ srcPath: from, projectDir: dir, subfolder })

  await put(join(dir, 'editor', 'media', 'a.mp4'), 'old')
  expect(await copy(source, 'editor/media')).toBe(join(dir, 'editor', 'media', 'a.mp4'))
  expect(await readFile(join(dir, 'editor', 'media', 'a.mp4'), 'utf8')).toBe('new')
  await expect(copy(source, '../other')).rejects.toThrow('Invalid subfolder: ../other')
  await expect(copy(source, folder)).rejects.toThrow('Invalid subfolder: ')
  await expect(copy('a.mp4', '')).rejects.toThrow('Source path must be absolute: a.mp4')
  const missing = join(folder, 'missing.mp4')
  await expect(copy(missing, '')).rejects.toThrow(`no such file or directory: ${missing}`)
})

test("lists the project's media, newest first, under the names the user knows", async () => {
  const { id, dir = '' } = await create('Clips')
  const more = join(folder, 'more')
  const files = [
    join(dir, 'normalized', 'video', 'item-1.mp4'),
    join(dir, 'normalized', 'video', 'stray.wav'),
    join(dir, 'normalized', 'audio', 'item-2.wav'),
    join(dir, 'videos', 'old.MP4'),
    join(dir, 'videos', 'notes.txt'),
    join(dir, 'output', 'older.mp4'),
    join(dir, 'voices', 'voice.mp3'),
    join(more, 'new.m4v'),
    join(dir, 'videos', '.unfinished.mp4'),
  ]
  for (const [age, file] of files.entries()) await utimes(await put(file, 'four'), 0, 1000 + age)
  await mkdir(join(dir, 'videos', 'folder.mp4'))
  const pools = { vOpen: [], vBody: [{ id: 'item-1', fileName: 'Beach.mov' }], vEnd: [] }
  await put(
    join(dir, 'media-pool.json'),
    JSON.stringify({ ...pools, aOpen: [], aBody: [], aEnd: [] }),
  )

  const listed = await rows.list_project_files({
    projectDir: dir,
    outputDirs: ['relative', more, join(folder, 'missing')],
  })
  expect(listed.inputs.map(({ name }) => name)).toEqual(['item-2.wav', 'Beach.mov'])
  expect(listed.outputs).toEqual([
    { name: 'new.m4v', path: files[7], file_type: 'video', size: 4, modified_at: 1_007_000 },
    { name: 'old.MP4', path: files[3], file_type: 'video', size: 4, modified_at: 1_003_000 },
  ])
  expect(await rows.get_projects_stats()).toEqual([{ id, videos: 2, voices: 1 }])
})
