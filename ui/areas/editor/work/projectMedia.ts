import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { fileProblemIn } from '../../../../common/errors'
import { isWithin } from '../../../../common/projects'
import {
  invokeEditorKeepMedia,
  invokeEditorNoteImports,
  invokeFsExists,
} from '../../../client/ipcClient'
import { describeError, inBackground, logError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { changeEach, withChanges } from '../../../kit/changes'
import { fileProblemText } from '../../../media/fileProblems'
import { isSaved } from '../../../project/backgroundSaves'
import { watchFiles } from '../../../project/watchFiles'
import { type EditorAsset, type EditorDocument, libraryOf } from '../document/editorDocument'
import { isUnread, measureFile } from './mediaFiles'

type DocumentAtom = Atom<EditorDocument>

/** What becomes known of files is no step back. */
const changeAssets = (document: DocumentAtom, change: (asset: EditorAsset) => EditorAsset) =>
  document.set((all) => withChanges(all, { assets: changeEach(all.assets, change) }))

/** Notices, until the returned function is called, that files are gone, or back again. */
export function watchMedia(document: DocumentAtom): () => void {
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
    // Its length and size are known; looking at hundreds of files would take long at each start.
    const isRead = !file.fault && !isUnread(file)
    const isKnown = isRead && (await invokeFsExists(path).catch(() => true))
    const found = isKnown ? {} : await measureFile(file.kind, path)
    changeAssets(document, (asset) =>
      // It may have been copied into the project meanwhile, and its path is another one then.
      same.some(({ id }) => id === asset.id)
        ? withChanges(asset, { fault: undefined, ...found })
        : asset,
    )
  }
}

/** Lets files be copied, also after a crash, that the document is about to have. */
export const noteImports = (projectDir: string, assets: EditorAsset[]): Promise<void> =>
  invokeEditorNoteImports(
    assets.flatMap(({ id, filePath }) =>
      filePath && !isWithin(projectDir, filePath)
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
  const known = new Set(document.get().assets.map(({ id }) => id))
  const tried = new Set<string>()
  let isStopped = false

  const findNext = () =>
    libraryOf(document.get()).find(
      ({ id, filePath, fault }) =>
        filePath && !fault && !tried.has(id) && !isWithin(projectDir, filePath),
    )

  async function copy({ id, name, filePath }: EditorAsset) {
    tried.add(id)
    // A film takes minutes, and the user has already cut it.
    await isSaved(projectDir, 'editor')
    try {
      const copied = await invokeEditorKeepMedia(projectDir, id, filePath ?? '')
      if (!copied) return // somebody else's document names it
      changeAssets(document, (asset) => (asset.id === id ? { ...asset, filePath: copied } : asset))
    } catch (error) {
      logError(`[editor] ${filePath} was not copied: ${describeError(error)}`)
      if (!known.has(id) && !isStopped) tellNotCopied(name, error)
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
