/*
 * Finds the media in a project's folders, copies files into it and empties its working folders.
 * Listing and counting share `inferMediaType`, which goes by the file name alone, so both skip the
 * same dotfiles and unknown extensions. They treat errors differently: counting takes an
 * unreadable folder as empty, while listing forgives only what is missing. Copying and cleaning
 * are Effects that do their disk work inside `saveInProject` and `inProject` of the
 * ProjectRegistry.
 */
import { copyFile, readdir, stat } from 'node:fs/promises'
import { basename, dirname, extname, isAbsolute, join, parse } from 'node:path'
import { Effect } from 'effect'
import { AUDIO_EXTENSIONS, VIDEO_EXTENSIONS } from '../../../common/media'
import {
  type ProjectFile,
  type ProjectFiles,
  VIDEOS_DIR,
  VOICES_DIR,
} from '../../../common/projects'
import { type MediaPools, POOL_KEYS } from '../../../common/videos'
import { readFileGraceful } from '../../lib/atomicFile'
import { makeFolder } from '../../lib/files'
import { ProjectRegistry, refuse } from '../../services/ProjectRegistry'
import { TaskState } from '../../services/TaskState'
import { emptyDir } from './projectDirs'

type MediaType = ProjectFile['file_type']

function inferMediaType(fileName: string): MediaType | null {
  if (fileName.startsWith('.')) return null // still being written, or left by a crash
  const extension = extname(fileName).toLowerCase()
  if (VIDEO_EXTENSIONS.includes(extension)) return 'video'
  return AUDIO_EXTENSIONS.includes(extension) ? 'audio' : null
}

/** Counts what the user made, also in the folders of a project not opened since they were renamed. */
export async function countProjectMedia(projectDir: string) {
  // A migration that left files behind has media under both names, so the two counts are added,
  // not chosen between.
  const count = (folder: string, type: MediaType) => countMediaInDir(join(projectDir, folder), type)
  return {
    videos: (await count(VIDEOS_DIR, 'video')) + (await count('output', 'video')),
    voices: (await count(VOICES_DIR, 'audio')) + (await count('voice', 'audio')),
  }
}

async function countMediaInDir(dir: string, type: MediaType) {
  const entries = await readdir(dir, { withFileTypes: true }).catch(() => [])
  return entries.filter((entry) => !entry.isDirectory() && inferMediaType(entry.name) === type)
    .length
}

/** The project's normalised clips, and the media in its `videos` and in `outputDirs`; newest first. */
export async function listProjectFiles(
  projectDir: string,
  outputDirs: string[],
): Promise<ProjectFiles> {
  const names = await buildNameMap(projectDir)
  const clips = [
    ...(await scanDirInner(join(projectDir, 'normalized/video'), ['video'])),
    ...(await scanDirInner(join(projectDir, 'normalized/audio'), ['audio'])),
  ]
  const outputs: ProjectFile[] = []
  for (const dir of [join(projectDir, VIDEOS_DIR), ...outputDirs]) {
    // A relative path would be resolved against the working directory of the process, so it is
    // skipped.
    if (isAbsolute(dir)) outputs.push(...(await scanDirInner(dir, ['video', 'audio'])))
  }
  // With a pool item `item-1` for `Beach.mov`, the clip `item-1.mp4` loses its extension, is
  // looked up as `item-1` and is shown as `Beach.mov`. A clip without a pool item keeps its own
  // name; `path` still points to the real file.
  return {
    inputs: clips
      .map((clip) => ({ ...clip, name: names.get(parse(clip.name).name) ?? clip.name }))
      .sort(newestFirst),
    outputs: outputs.sort(newestFirst),
  }
}

const newestFirst = (one: ProjectFile, other: ProjectFile) => other.modified_at - one.modified_at

/** The names of the user's own files by the id of their pool item, which names the normalised copy. */
async function buildNameMap(projectDir: string) {
  try {
    const text = await readFileGraceful(join(projectDir, 'media-pool.json'))
    // Without the file, the empty text is no valid JSON, so `parse` throws and the catch below
    // answers with an empty map. The same happens when one of the pools is absent.
    const pools: MediaPools = JSON.parse(text ?? '')
    return new Map(POOL_KEYS.flatMap((key) => pools[key].map((item) => [item.id, item.fileName])))
  } catch {
    return new Map<string, string>()
  }
}

async function scanDirInner(dir: string, types: MediaType[]): Promise<ProjectFile[]> {
  const entries = await readdir(dir, { withFileTypes: true }).catch(missing([]))
  const files = entries.map(async (entry) => {
    const type = inferMediaType(entry.name)
    // The name can mislead, as a directory may be called `folder.mp4`. Skipped entries give an
    // empty list, which `flat` drops at the end.
    if (entry.isDirectory() || !type || !types.includes(type)) return []
    const path = join(dir, entry.name)
    // A file that was removed since the folder was read is no reason to show none.
    const found = await stat(path).catch(missing(null))
    if (!found) return []
    const { size, mtimeMs } = found
    return [{ name: entry.name, path, file_type: type, size, modified_at: mtimeMs }]
  })
  return (await Promise.all(files)).flat()
}

/**
 * Makes a catch handler that answers ENOENT and ENOTDIR with `instead`. Other errors, such as a
 * denied permission, are thrown on, so that they don't look like an empty folder.
 */
const missing =
  <A>(instead: A) =>
  (error: NodeJS.ErrnoException) => {
    if (error.code === 'ENOENT' || error.code === 'ENOTDIR') return instead
    throw error
  }

export const copyFileToProject = Effect.fnUntraced(function* (
  srcPath: string,
  projectDir: string,
  subfolder: string,
) {
  if (!isAbsolute(srcPath)) return yield* refuse(`Source path must be absolute: ${srcPath}`)
  // `join` would resolve `..` and could lead out of the project. The check is on the text, so
  // `a..b` is refused as well; an empty subfolder is accepted and means the project folder itself.
  if (subfolder.includes('..') || isAbsolute(subfolder)) {
    return yield* refuse(`Invalid subfolder: ${subfolder}`)
  }
  const { saveInProject } = yield* ProjectRegistry
  const target = join(projectDir, subfolder, basename(srcPath))
  yield* saveInProject(projectDir, async () => {
    await makeFolder(dirname(target))
    // A file of that name in the target folder is replaced, so a second `a.mp4` overwrites the
    // first.
    await copyFile(srcPath, target)
  })
  return target
})

/** Leaves what running work may need; the next clean-up removes it. */
export const cleanUp = Effect.fnUntraced(function* (projectDir: string, folders: string[]) {
  const tasks = yield* TaskState
  const { inProject } = yield* ProjectRegistry
  yield* inProject(projectDir, async () => {
    // `emptyDir` asks this before each entry, so work that starts halfway stops the removal; a
    // single check up front would miss it.
    const isNeeded = () => tasks.isWorkingIn(projectDir)
    for (const folder of folders) await emptyDir(projectDir, folder, isNeeded)
  })
})
