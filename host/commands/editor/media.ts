import { constants, createReadStream, createWriteStream, type Stats } from 'node:fs'
import { copyFile, link, readdir, readFile, stat, utimes } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { Effect } from 'effect'
import type { ImportedFile } from '../../../common/editor'
import { isSameVersion } from '../../../common/files'
import { draftPlace, EDITOR_MEDIA_DIR } from '../../../common/projects'
import { isOwnFolder, makeFolder, succeeds } from '../../lib/files'
import { haveRoom } from '../../lib/haveRoom'
import { headOf, isPhoto } from '../../lib/media/photoHead'
import type { ProbeOutput } from '../../lib/media/probeResult'
import { writeWhole } from '../../lib/media/wholeFile'
import { orFallback, tryIo } from '../../lib/tryIo'
import { inFolder, whileAnswering } from '../../lib/whileAnswering'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { ProjectRegistry, refuse } from '../../services/ProjectRegistry'
import { asTask } from '../../services/TaskState'
import { type EditorImports, isSameImport } from './imports'

/** Left for what the user makes next, and for saving it. */
const LAST_ROOM_BYTES = 2 ** 30

const CHUNK_BYTES = 2 ** 20

// The document may come from another computer, and the id becomes a part of the path.
const placeOf = ({ projectDir, assetId, path }: ImportedFile) =>
  /^[\w-]{1,100}$/.test(assetId)
    ? Effect.succeed(join(projectDir, EDITOR_MEDIA_DIR, assetId, basename(path)))
    : refuse(`Not the id of a file: ${assetId}`)

/**
 * Holds on to what another tool of the project has made, which may make it anew or delete it. That takes no room: it
 * is the same file, under a second name. Some disks, such as many USB sticks, have no second names; the answer is
 * false then.
 */
export const holdMedia = Effect.fnUntraced(
  function* (media: ImportedFile) {
    const held = yield* placeOf(media)
    const { inProject } = yield* ProjectRegistry
    yield* inProject(media.projectDir, () => makeFolder(dirname(held)))
    // What is held already may be the last there is of it.
    const hold = writeWhole(held, (partial) => tryIo(() => link(media.path, partial)))
    yield* whileAnswering(dirname(held), hold)
    return true
  },
  orFallback('editor:hold_media', false),
)

/** For a disk without second names. */
export const holdCopy = Effect.fnUntraced(
  function* (media: ImportedFile) {
    const original = yield* inFolder(dirname(media.path), () => stat(media.path))
    yield* copyMedia(media, original, yield* placeOf(media))
  },
  orFallback('editor:hold_copy', undefined),
)

/**
 * Copies a file that the user has imported into the project, so that it is there when the original isn't. Null for
 * any other, which is used where it lies.
 */
export const keepMedia = Effect.fnUntraced(function* (imports: EditorImports, media: ImportedFile) {
  const { projectDir, path } = media
  const copy = yield* placeOf(media)
  const { inProject } = yield* ProjectRegistry
  const found = yield* inProject(projectDir, () => stat(copy).catch(() => null))
  const isImport = yield* imports.has(media)
  if (!found && !isImport) return null

  const original = yield* inFolder(dirname(path), () => stat(path))
  const isThere = found !== null && isSameVersion(versionOf(found), versionOf(original))
  if (!isThere) {
    if (!isImport) return null
    yield* copyMedia(media, original, copy)
  }
  // Until the document is saved, it names the original, and finds the copy by that.
  yield* imports.forget((file) => isSameImport(file, media))
  return copy
})

const versionOf = ({ size, mtimeMs }: Stats) => ({ size, mtime: mtimeMs })

/**
 * FFmpeg believes the name of a file that it doesn't know, and then finds no size in it. Nor does it in some
 * animated pictures, but those it knows as photos.
 */
const isMedia = ({ streams = [], format }: ProbeOutput) =>
  format?.format_name?.endsWith('_pipe') ||
  streams.some(({ width, sample_rate }) => Number(width) > 0 || Number(sample_rate) > 0)

const copyMedia = Effect.fnUntraced(function* (
  { projectDir, assetId, path }: ImportedFile,
  { size, atime, mtime }: Stats,
  copy: string,
) {
  const isUsable =
    isPhoto(yield* headOf(path)) || isMedia(yield* FfmpegRunner.use((runner) => runner.look(path)))
  if (!isUsable) return yield* refuse(`Neither film, picture nor sound: ${path}`)
  const { inProject } = yield* ProjectRegistry
  yield* inProject(projectDir, () => makeFolder(dirname(copy)))

  const write = Effect.fnUntraced(function* (partial: string) {
    const clone = copyFile(path, partial, constants.COPYFILE_FICLONE_FORCE)
    if (!(yield* Effect.promise(() => succeeds(clone)))) {
      yield* haveRoom(dirname(copy), size + LAST_ROOM_BYTES)
      yield* tryIo((signal) =>
        pipeline(
          createReadStream(path, { highWaterMark: CHUNK_BYTES }),
          createWriteStream(partial, { flush: true }),
          { signal },
        ),
      )
    }
    yield* tryIo(() => utimes(partial, atime, mtime))
  })
  yield* asTask(`keep-${assetId}`, [copy], ({ untilCancelled }) =>
    untilCancelled(
      whileAnswering(dirname(path), whileAnswering(dirname(copy), writeWhole(copy, write))),
    ),
  )
})

/**
 * Another computer may have the project open, and undo there what has just been removed. The times of the copies
 * are those of their originals, and tell nothing of that.
 */
const REST_MS = 6 * 3_600_000

/**
 * Puts the copies of files into the trash that the editor's document no longer has, once it has rested. A document
 * that was set aside may still be needed, and so are its files.
 */
export const trashOtherMedia = Effect.fnUntraced(
  function* (
    imports: EditorImports,
    projectDir: string,
    assetIds: string[],
    trash: (path: string) => Promise<void>,
  ) {
    yield* imports.forget(
      (file) => file.projectDir === projectDir && !assetIds.includes(file.assetId),
    )
    const folder = join(projectDir, EDITOR_MEDIA_DIR)
    const { inProject } = yield* ProjectRegistry
    const unused = yield* inProject(projectDir, async () => {
      const { mtimeMs } = await stat(join(projectDir, `${draftPlace('editor')}.json`))
      if (Date.now() - mtimeMs < REST_MS) return []
      if (!(await isOwnFolder(projectDir, EDITOR_MEDIA_DIR))) return []
      const ids = await readdir(folder).catch(() => [])
      const others = ids.filter((id) => !assetIds.includes(id))
      const documents = others.length > 0 ? await readDocuments(dirname(folder)) : ''
      return others.filter((id) => !documents.includes(id))
    })
    for (const id of unused) yield* tryIo(() => trash(join(folder, id)))
  },
  orFallback('editor:trash_other_media', undefined),
)

async function readDocuments(folder: string) {
  const names = (await readdir(folder)).filter((name) => name.endsWith('.json'))
  return (await Promise.all(names.map((name) => readFile(join(folder, name), 'utf8')))).join()
}
