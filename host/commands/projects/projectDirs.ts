import { readdir, rename, rmdir } from 'node:fs/promises'
import { join, sep } from 'node:path'
import { LEGACY_DIRS, rewriteLegacyPaths, VIDEOS_DIR } from '../../../common/projects'
import { enqueueWrite, readFileGraceful } from '../../lib/atomicFile'
import { exists, isOwnFolder, makeFolder, removeIfPossible, succeeds } from '../../lib/files'
import { log } from '../../lib/log'

/** Creates the folders that every project has; those that are there stay as they are. */
export async function scaffoldProjectDir(projectDir: string) {
  for (const folder of ['normalized/video', 'normalized/audio', VIDEOS_DIR, '.tmp']) {
    await makeFolder(join(projectDir, folder))
  }
}

/** Leaves a folder of the project there, and empty, unless it is needed; that may also begin meanwhile. */
export async function emptyDir(projectDir: string, folder: string, isNeeded = () => false) {
  const dir = join(projectDir, folder)
  await makeFolder(dir)
  if (!(await isOwnFolder(projectDir, folder))) return
  for (const name of await readdir(dir)) {
    if (isNeeded()) return
    await removeIfPossible(join(dir, name))
  }
}

/** The name that a file has until it is finished. A part of one may have two endings, as in ".mp4.mov". */
const UNFINISHED = /^\.[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}(\.\w+)*$/

/** Removes what work that a crash cut short has left in a project. Never fails. */
export async function removeLeftovers(projectDir: string) {
  try {
    await emptyDir(projectDir, '.tmp')
    // Without the types, it would follow links, round and round if they lead back.
    const entries = await readdir(projectDir, { recursive: true, withFileTypes: true })
    for (const { parentPath, name } of entries) {
      if (UNFINISHED.test(name)) await removeIfPossible(join(parentPath, name))
    }
  } catch (error) {
    log.warn('[project] leftovers not removed', projectDir, error)
  }
}

/** What a file or folder of the project was called, and what it is called now. */
type Renamed = readonly [oldName: string, newName: string]

/**
 * Brings a project of an earlier version to today's folder names, and the paths it stored with
 * them. Never fails: what could not be moved stays in use under its old name.
 */
export async function migrateLegacyDirs(projectDir: string) {
  const renamed: Renamed[] = []
  for (const [oldName, newName] of LEGACY_DIRS) {
    renamed.push(...(await moveDir(projectDir, oldName, newName)))
  }
  for (const name of ['media-pool.json', 'workflow.json', 'editor/scene.json']) {
    await rewriteStoredPaths(projectDir, join(projectDir, name), renamed)
  }
}

/** Joins the content where both folders are there; a file whose name is taken stays behind. */
async function moveDir(projectDir: string, oldName: string, newName: string): Promise<Renamed[]> {
  const oldDir = join(projectDir, oldName)
  const newDir = join(projectDir, newName)
  // Without an old folder there is nothing to move, but paths into it may still be stored.
  if (!(await exists(oldDir))) return [[oldName, newName]]
  if (!(await exists(newDir))) {
    return (await succeeds(rename(oldDir, newDir))) ? [[oldName, newName]] : []
  }
  if (!(await isOwnFolder(projectDir, oldName))) return []

  const moved: Renamed[] = []
  for (const entry of await readdir(oldDir).catch(() => [])) {
    const target = join(newDir, entry)
    if (!(await exists(target)) && (await succeeds(rename(join(oldDir, entry), target)))) {
      moved.push([join(oldName, entry), join(newName, entry)])
    }
  }
  return (await succeeds(rmdir(oldDir))) ? [[oldName, newName]] : moved
}

async function rewriteStoredPaths(projectDir: string, file: string, renamed: Renamed[]) {
  try {
    const text = await readFileGraceful(file)
    if (text === null) return
    const rewritten = renamed.reduce(
      (result, [oldName, newName]) => rewriteLegacyPaths(result, projectDir, oldName, newName, sep),
      text,
    )
    if (rewritten !== text) await enqueueWrite(file, rewritten)
  } catch (error) {
    log.warn('[project] old paths not rewritten', file, error)
  }
}
