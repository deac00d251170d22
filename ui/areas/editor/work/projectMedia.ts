import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { fileProblemIn } from '../../../../common/errors'
import { EDITOR_MEDIA_DIR, isWithin } from '../../../../common/projects'
import {
  invokeEditorKeepMedia,
  invokeEditorNoteImports,
  invokeFsExists,
  joinHostPath,
} from '../../../client/ipcClient'
import { describeError, inBackground, logError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { changeEach, withChanges } from '../../../kit/changes'
import { baseName } from '../../../kit/format'
import { fileProblemText } from '../../../media/fileProblems'
import { isSaved } from '../../../project/backgroundSaves'
import type { ExportFailure } from '../../../project/exportWorkflow/videoExport'
import { watchFiles } from '../../../project/watchFiles'
import { type EditorAsset, type EditorDocument, libraryOf } from '../document/editorDocument'
import { isUnread, measureFile } from './mediaFiles'

export type DocumentAtom = Atom<EditorDocument>

/** What becomes known of files is no step back. */
export const changeAssets = (
  document: DocumentAtom,
  change: (asset: EditorAsset) => EditorAsset,
): void => document.set((all) => withChanges(all, { assets: changeEach(all.assets, change) }))

/** What the project has kept of a file that was deleted or made anew where it lay, if it has. */
export async function findKept(
  projectDir: string,
  { id, filePath }: Pick<EditorAsset, 'id' | 'filePath'>,
): Promise<string | null> {
  const kept = joinHostPath(projectDir, EDITOR_MEDIA_DIR, id, baseName(filePath ?? ''))
  return kept !== filePath && (await invokeFsExists(kept).catch(() => false)) ? kept : null
}

/**
 * Notices, until the returned function is called, that files are gone, or back again. Where the whole folder of the
 * project is gone, that is told too, or the user would look for each of its files.
 */
export function watchMedia(
  projectDir: string,
  document: DocumentAtom,
  onFolderGone: () => void,
): () => void {
  const files = createAtom(() =>
    libraryOf(document.get()).flatMap((asset) =>
      asset.filePath ? { ...asset, path: asset.filePath } : [],
    ),
  )
  return watchFiles(files, { measure })

  async function measure(path: string) {
    const same = files.get().filter((one) => one.path === path)
    const [file] = same
    if (!file) return
    const found = await lookAt(projectDir, file)
    changeAssets(document, (asset) => {
      const isMeant = same.some(({ id }) => id === asset.id)
      // Copied into the project meanwhile, it is the same file. But the user may also have shown another place of one
      // that is gone.
      const isTrue = found.fault !== 'FILE_GONE' || asset.filePath === path
      return isMeant && isTrue ? withChanges(asset, { fault: undefined, ...found }) : asset
    })
    const mayBeAll = found.fault === 'FILE_GONE' && isWithin(projectDir, path)
    if (mayBeAll && !(await invokeFsExists(projectDir).catch(() => true))) onFolderGone()
  }
}

async function lookAt(
  projectDir: string,
  file: EditorAsset & { path: string },
): Promise<Partial<EditorAsset>> {
  // The browser may still show a photo that is gone.
  if (!(await invokeFsExists(file.path).catch(() => true))) {
    const kept = await findKept(projectDir, file)
    return kept ? { filePath: kept } : { fault: 'FILE_GONE' }
  }
  // Its length and size are known; looking at hundreds of files would take long at each start.
  const isRead = !file.fault && !isUnread(file)
  return isRead ? {} : measureFile(file.kind, file.path)
}

/** An export has missed some files, which the user can show anew. */
export const markGone = (document: DocumentAtom, failures: ExportFailure[]): void =>
  changeAssets(document, (asset) =>
    failures.some(({ path, problem }) => problem === 'FILE_GONE' && path === asset.filePath)
      ? withChanges(asset, { fault: 'FILE_GONE' })
      : asset,
  )

/** Lets files be copied or held, also after a crash, that the document is about to have. */
export const noteImports = (projectDir: string, assets: EditorAsset[]): Promise<void> =>
  invokeEditorNoteImports(
    assets.flatMap(({ id, filePath }) =>
      filePath && !isWithin(joinHostPath(projectDir, EDITOR_MEDIA_DIR), filePath)
        ? { projectDir, assetId: id, path: filePath }
        : [],
    ),
  )

interface MediaCopies {
  isCopying: ReadonlyAtom<boolean>
  stop(): void
}

/**
 * Copies what was imported from outside of the project into it, one file after the other, until it is stopped. What
 * can't be copied is used where it lies, and tried again when the project opens next.
 */
export function copyOutsideMedia(projectDir: string, document: DocumentAtom): MediaCopies {
  const isCopying = createAtom(false)
  /** The user may show that a file is somewhere else. */
  const placeOf = ({ id, filePath }: EditorAsset) => `${id} ${filePath}`
  const known = new Set(document.get().assets.map(placeOf))
  const tried = new Set<string>()
  let isStopped = false

  const findNext = () =>
    libraryOf(document.get()).find(
      (asset) =>
        asset.filePath &&
        !asset.fault &&
        !tried.has(placeOf(asset)) &&
        !isWithin(projectDir, asset.filePath),
    )

  async function copy(original: EditorAsset) {
    const { id, name, filePath } = original
    tried.add(placeOf(original))
    // A film takes minutes, and the user has already cut it.
    await isSaved(projectDir, 'editor')
    try {
      const copied = await invokeEditorKeepMedia(projectDir, id, filePath ?? '')
      if (!copied || copied === filePath) return // somebody else's document names it
      tried.delete(placeOf(original)) // the user may come back to it after another one
      changeAssets(document, (asset) =>
        placeOf(asset) === placeOf(original) ? { ...asset, filePath: copied } : asset,
      )
    } catch (error) {
      logError(`[editor] ${filePath} was not copied: ${describeError(error)}`)
      if (!known.has(placeOf(original)) && !isStopped) tellNotCopied(name, error)
    }
  }

  async function copyAll() {
    if (isCopying.get() || !findNext()) return
    isCopying.set(true)
    for (let next = findNext(); next && !isStopped; next = findNext()) await copy(next)
    isCopying.set(false)
  }

  const start = () => inBackground(copyAll())
  const subscription = document.subscribe(start)
  start()
  return {
    isCopying,
    stop() {
      isStopped = true
      subscription.unsubscribe()
    },
  }
}

const tellNotCopied = (name: string, error: unknown) =>
  toast.warning(i18n.t('videoEditor.media.notCopied', { name }), {
    id: 'editor-not-copied',
    description: [
      fileProblemText(fileProblemIn(error)),
      i18n.t('videoEditor.media.usedWhereItLies'),
    ]
      .filter(Boolean)
      .join(' '),
    duration: 20_000,
  })
