/*
 * Has the user pick the new place of a lost file, measures what was picked and puts it into the
 * document under the same asset id, so clips go on referring to it. Other lost files are then
 * looked for in the same folder. A file that can't be used changes nothing, and one that is too
 * short for the clips waits for the user's consent in a message. The id of the last message is
 * shared by the whole module, so a new one replaces it and closing the project can dismiss it.
 */
import { type ExternalToast, toast } from 'sonner'
import type { MediaKind, SavedAsset } from '../../../../common/editor'
import { invokeDialogOpen, invokeFsExists } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { baseName } from '../../../kit/format'
import { hideUnusable, type TakenFiles, usablePaths } from '../../../kit/usableFiles'
import { fileProblemText } from '../../../media/fileProblems'
import { formatClockTime } from '../../../timeline/times'
import { cutToFile, needsLonger, SAME_LENGTH_SEC } from '../document/cutClips'
import { type EditorAsset, findAsset, isLost, libraryOf } from '../document/editorDocument'
import type { DocumentSteps } from './documentSteps'
import { EXTENSIONS, measureFile } from './mediaFiles'
import { changeAssets, type DocumentAtom, noteImports } from './projectMedia'

const TAKES: Record<MediaKind, TakenFiles['takes']> = {
  video: 'video',
  image: 'photo',
  audio: 'audio',
}

/** Has the user show where a file is now. */
export function fileFinder(
  projectDir: string,
  document: DocumentAtom,
  edit: DocumentSteps['edit'],
): (assetId: string) => Promise<void> {
  // An unknown asset or a closed dialog ends this without a change. It doesn't ask whether the
  // asset is still lost, which lets `tellFound` call it again for a file that was just found.
  async function find(assetId: string) {
    const lost = findAsset(document.get(), assetId)
    const path = lost && (await pickFor(lost))
    if (!path) return
    const found = await lookFor(lost, path)
    if (found.fault) return tellUnusable(found)
    // Nothing has been changed at this point: `use` runs only if the user clicks the action of the
    // warning.
    if (needsLonger(document.get(), found)) return tellShorter(lost, found, () => use(found))
    await use(found)
  }

  // The order matters. The host must know the files before the document names them, and the
  // document must have the new length before `cutToFile` runs, which is given just the id. Only
  // that cut goes through `edit`, so undoing it brings the clips back but not the old place.
  async function use(found: EditorAsset) {
    const others = await findBeside(found)
    const all = [found, ...others]
    await noteImports(projectDir, all)
    changeAssets(document, (asset) => all.find(({ id }) => id === asset.id) ?? asset)
    edit(cutToFile, found.id)
    tellFound(found, others.length, () => find(found.id))
  }

  /** The others that are lost too, where their names are in the same folder. Cameras use each name many times. */
  async function findBeside({ id, filePath }: EditorAsset) {
    // Cuts the base name off the end and keeps the separator, whichever it is: `D:\new\Film
    // (1).mp4` gives `D:\new\`.
    const folder = (filePath ?? '').slice(0, -baseName(filePath ?? '').length)
    const others = libraryOf(document.get()).filter((asset) => asset.id !== id && isLost(asset))
    const found = await Promise.all(
      others.map(async (lost) => {
        const path = folder + fileNameOf(lost)
        // A check that fails counts as a file that isn't there, so one bad path doesn't end the
        // search for the rest.
        if (!(await invokeFsExists(path).catch(() => false))) return []
        const file = await lookFor(lost, path)
        // The same name is not enough, as nobody is asked about these files: a song of 180 seconds
        // isn't replaced by one of 7.
        return !file.fault && isAsKnown(lost, file) ? file : []
      }),
    )
    return found.flat()
  }
  return find
}

async function pickFor({ name, kind }: SavedAsset) {
  const { t } = i18n
  const extensions = EXTENSIONS[kind]
  const picked = await invokeDialogOpen({
    title: t('videoEditor.lostFile.where', { name }),
    filters: [{ name: t(`videoEditor.timeline.kind.${kind}`), extensions: [...extensions] }],
  })
  // Some dialogs let the user choose any file.
  return picked && usablePaths([picked].flat(), { takes: TAKES[kind], extensions })[0]
}

/** Voices are called by what they say. */
const fileNameOf = ({ filePath, name }: EditorAsset) => baseName(filePath ?? name)

/**
 * Keeps the id and, if the file is called as before, the name, so a voice stays named by its
 * words. What was measured comes last: it overrides the old length and size, and a fault found now
 * replaces the `undefined` above it.
 */
const lookFor = async (lost: EditorAsset, filePath: string): Promise<EditorAsset> => ({
  ...lost,
  name: baseName(filePath) === fileNameOf(lost) ? lost.name : baseName(filePath),
  filePath,
  fault: undefined,
  ...(await measureFile(lost.kind, filePath)),
})

/**
 * Pictures and films must match in size too. This holds only for files found beside the chosen
 * one; that one may differ.
 */
const isAsKnown = (one: SavedAsset, other: SavedAsset) =>
  Math.abs(one.durationSec - other.durationSec) <= SAME_LENGTH_SEC &&
  one.width === other.width &&
  one.height === other.height

let told: string | number = ''

/** What it offers is no more possible when the project is closed. */
export const hideFound = () => void toast.dismiss(told)

/** Only of the file that the user has chosen last. */
function tell(kind: 'error' | 'warning' | 'success', title: string, more: ExternalToast) {
  // Both are dismissed first, or a message about an earlier choice would still offer its action.
  hideUnusable()
  hideFound()
  told = toast[kind](title, { duration: 20_000, ...more })
}

const tellUnusable = ({ name, fault }: EditorAsset) =>
  tell('error', i18n.t('addedFiles.unusable', { count: 1 }), {
    description: `${name}: ${fileProblemText(fault === 'PROBE_FAILED' ? 'DAMAGED' : fault)}`,
  })

const tellShorter = (lost: EditorAsset, found: EditorAsset, use: () => Promise<void>) =>
  tell('warning', i18n.t('videoEditor.lostFile.shorter', { name: found.name }), {
    description: i18n.t('videoEditor.lostFile.shorterWhy', {
      length: formatClockTime(found.durationSec),
      before: formatClockTime(lost.durationSec),
    }),
    action: { label: i18n.t('videoEditor.lostFile.useAnyway'), onClick: () => inBackground(use()) },
  })

/**
 * The action opens the dialog for the same asset again, in case the wrong file was picked.
 */
const tellFound = ({ name }: EditorAsset, others: number, findAgain: () => Promise<void>) =>
  tell('success', i18n.t('videoEditor.lostFile.found', { name }), {
    description: others > 0 && i18n.t('videoEditor.lostFile.foundMore', { count: others }),
    action: {
      label: i18n.t('videoEditor.lostFile.another'),
      onClick: () => inBackground(findAgain()),
    },
  })
