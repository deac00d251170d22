import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { invokeFsExists } from '../../../client/ipcClient'
import { i18n } from '../../../i18n/i18n'
import { type CopiedClip, filesToAdd } from '../document/clipList'
import { type EditorAsset, type EditorDocument, isLost } from '../document/editorDocument'
import { type DocumentAtom, noteImports } from './projectMedia'

/** What was copied last, also in another project. */
export const clipboard = createAtom<CopiedClip[]>([])

/** The project of the clips is closed, and has its own copies of files by now. Their originals may be out of reach. */
export const followCopiedFiles = ({ assets }: EditorDocument): void =>
  clipboard.set((copied) =>
    copied.map((one) => {
      const file = assets.find(({ id, fault }) => id === one.file?.id && !fault)
      return file ? { ...one, file } : one
    }),
  )

/** Brings the files of copied clips into a project that doesn't have them. */
export async function takeFilesAlong(
  projectDir: string,
  document: DocumentAtom,
  copied: CopiedClip[],
): Promise<void> {
  const files = await Promise.all(filesToAdd(document.get(), copied).map(look))
  if (files.length === 0) return
  await noteImports(projectDir, files)
  // The user may have pasted them twice by now.
  document.set(({ assets, ...all }) => {
    const added = files.filter((file) => !assets.some(({ id }) => id === file.id))
    return { ...all, assets: [...assets, ...added] }
  })
  const names = files.filter(isLost).map(({ name }) => name)
  if (names.length > 0) tellLost(names)
}

async function look(file: EditorAsset): Promise<EditorAsset> {
  const isThere = await invokeFsExists(file.filePath ?? '').catch(() => false)
  return isThere ? file : { ...file, fault: 'FILE_GONE' }
}

const tellLost = (names: string[]) =>
  void toast.warning(i18n.t('videoEditor.lostFile.pasted', { names: names.join(', ') }), {
    description: i18n.t('videoEditor.lostFile.pastedHint'),
    duration: 20_000,
  })
