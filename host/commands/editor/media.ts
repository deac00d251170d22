import { constants, createReadStream, createWriteStream } from 'node:fs'
import { copyFile, readdir, readFile, stat, utimes } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { Effect } from 'effect'
import { isSameVersion } from '../../../common/files'
import { EDITOR_MEDIA_DIR } from '../../../common/projects'
import { makeFolder, succeeds } from '../../lib/files'
import { haveRoom } from '../../lib/haveRoom'
import { writeWhole } from '../../lib/media/wholeFile'
import { orFallback, tryIo } from '../../lib/tryIo'
import { inFolder, whileAnswering } from '../../lib/whileAnswering'
import { ProjectRegistry, refuse } from '../../services/ProjectRegistry'
import { asTask } from '../../services/TaskState'

interface Media {
  projectDir: string
  assetId: string
  path: string
}

/** Left for what the user makes next, and for saving it. */
const LAST_ROOM_BYTES = 2 ** 30

const CHUNK_BYTES = 2 ** 20

/** Copies a file that the editor plays into the project, so that it is there when the original isn't. */
export const keepMedia = Effect.fnUntraced(function* ({ projectDir, assetId, path }: Media) {
  // The document may come from another computer, and the id becomes a part of the path.
  if (!/^[\w-]{1,100}$/.test(assetId)) return yield* refuse(`Not the id of a file: ${assetId}`)
  const copy = join(projectDir, EDITOR_MEDIA_DIR, assetId, basename(path))
  const { size, atime, mtime, mtimeMs } = yield* inFolder(dirname(path), () => stat(path))
  const { inProject } = yield* ProjectRegistry
  const isThere = yield* inProject(projectDir, async () => {
    await makeFolder(dirname(copy))
    const found = await stat(copy).catch(() => null)
    return (
      found !== null &&
      isSameVersion({ size, mtime: mtimeMs }, { size: found.size, mtime: found.mtimeMs })
    )
  })
  if (isThere) return copy // the page had gone before it heard of it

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
  return copy
})

/**
 * Puts the copies of files into the trash that the editor's document no longer has. A document that was set
 * aside may still be needed, and so are its files.
 */
export const trashOtherMedia = Effect.fnUntraced(
  function* (projectDir: string, assetIds: string[], trash: (path: string) => Promise<void>) {
    const folder = join(projectDir, EDITOR_MEDIA_DIR)
    const { inProject } = yield* ProjectRegistry
    const unused = yield* inProject(projectDir, async () => {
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
