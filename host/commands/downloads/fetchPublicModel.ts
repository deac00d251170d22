/*
 * Installs the files of a public model and reads the terms shown before its first use. A fetch
 * settles what is lacking, brings the terms, then the files from their own addresses; where that
 * fails through the server and an archive is known, the files are taken out of the archive
 * instead. Unpacked files wait in a scratch folder until they match their published entries.
 * Errors of both exported effects pass through `downloadFailed`.
 */
import { mkdir, readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { Effect } from 'effect'
import type { PublicModel, PublicModelProgress } from '../../../common/publicModels'
import type { AssetEntry } from '../../lib/assets/assetManifest'
import {
  bytesOf,
  differenceOf,
  fetchIntact,
  installAll,
  isOfServer,
  overAll,
} from '../../lib/assets/assets'
import type { ModelFolders } from '../../lib/assets/assetsPath'
import { downloadFailed } from '../../lib/assets/downloadFailed'
import { PUBLIC_MODEL_FILES, termsFiles } from '../../lib/assets/publicModelFiles'
import { lookForPublicModel } from '../../lib/assets/publicModels'
import { download, type OnBytes } from '../../lib/download'
import { AssetDownloadFailed } from '../../lib/errors'
import { moveFile } from '../../lib/files'
import { haveRoom } from '../../lib/haveRoom'
import { inScratchFolder } from '../../lib/scratch'
import { tryIo } from '../../lib/tryIo'
import { WorkerThread } from '../../services/WorkerThread'

/** Brings what is missing of a model, once the user has agreed to its terms. */
export const fetchPublicModel = Effect.fnUntraced(function* (
  folders: ModelFolders,
  model: PublicModel,
  tell: (progress: PublicModelProgress) => void,
) {
  const { subdir, archive } = PUBLIC_MODEL_FILES[model]
  const folder = join(folders.assetsDir, subdir)
  const { terms, lack } = yield* Effect.promise(() => lookForPublicModel(folders, model))
  yield* tryIo(() => mkdir(folder, { recursive: true }))
  yield* haveRoom(folder, bytesOf(lack))
  // The terms come first, so a failure here ends the fetch before a model file is asked for.
  yield* installAll(terms, folders, () => {})

  const onProgress = overAll(lack, ({ received, total }) => tell({ model, received, total }))
  const fetched = installAll(lack, folders, onProgress)
  if (archive === undefined) return yield* fetched
  const onBytes: OnBytes = (received, total) => tell({ model, received, total: total ?? 0 })
  // `lack` still lists what was missing before the first attempt, so files that attempt did
  // install are unpacked again. Other errors than those of the server pass on untouched.
  yield* Effect.catchIf(fetched, isOfServer, () =>
    inScratchFolder('model', unpackAll({ archive, folder, lack, onBytes }), folders.assetsDir),
  )
}, Effect.mapError(downloadFailed))

interface Unpacking {
  /** Its address. */
  archive: string
  /** Where the files go. */
  folder: string
  lack: AssetEntry[]
  onBytes: OnBytes
}

const LARGEST_ARCHIVE_BYTES = 300_000_000

/** Takes the files of a model out of an archive. */
const unpackAll = ({ archive: url, folder, lack, onBytes }: Unpacking) =>
  Effect.fnUntraced(function* (scratch: string) {
    // The archive and the files from it lie here side by side: 100 MB of lacking files ask for 200
    // MB.
    yield* haveRoom(scratch, 2 * bytesOf(lack))
    const archive = join(scratch, 'archive')
    yield* download({ url, mostBytes: LARGEST_ARCHIVE_BYTES }, archive, onBytes)
    const unpacked = join(scratch, 'files')
    // Folders are dropped from the names, so the files of one model need different base names.
    const names = lack.map(({ rel }) => basename(rel))
    yield* WorkerThread.use(({ run }) => run('unpack', { archive, folder: unpacked, names }))
    for (const file of lack) {
      const name = basename(file.rel)
      const from = join(unpacked, name)
      // Compared before the move, so a file that differs never reaches the model's folder; those
      // moved in earlier rounds stay.
      if (yield* Effect.promise(() => differenceOf(from, file))) {
        const message = `${url} has another ${name} than was published`
        return yield* new AssetDownloadFailed({ message, reason: 'damaged' })
      }
      yield* tryIo(() => moveFile(from, join(folder, name)))
    }
  })

/** What the user has to read before the first use of a model. */
export const readTerms = Effect.fnUntraced(function* (folders: ModelFolders, model: PublicModel) {
  const [terms] = termsFiles(PUBLIC_MODEL_FILES[model])
  if (!terms) return ''
  const shipped = join(folders.resourcesDir, terms.shipped)
  const differs = yield* Effect.promise(() => differenceOf(shipped, terms))
  if (!differs) return yield* tryIo(() => readFile(shipped, 'utf8'))
  return yield* inScratchFolder(
    'terms',
    Effect.fnUntraced(function* (folder) {
      // The text is read inside the callback, while the scratch folder is still there.
      const file = join(folder, 'terms')
      yield* fetchIntact(terms, file, () => {})
      return yield* tryIo(() => readFile(file, 'utf8'))
    }),
  )
}, Effect.mapError(downloadFailed))
