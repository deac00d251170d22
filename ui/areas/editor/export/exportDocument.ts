import { type Atom, createAtom } from '@xstate/store-react'
import type { ExportFormat } from '../../../../common/editor'
import { freeName, nameKey } from '../../../../common/fileNames'
import type { TaskResult } from '../../../../common/media'
import { EDITOR_VIDEOS_DIR, isWithin } from '../../../../common/projects'
import {
  invokeDialogSave,
  invokeEditorExport,
  invokeFsExists,
  invokeFsReaddir,
  invokeShellReveal,
  joinHostPath,
  onHostEvent,
} from '../../../client/ipcClient'
import { inBackground, reportError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { baseName } from '../../../kit/format'
import { exportVideos } from '../../../project/exportWorkflow/exportVideos'
import {
  type ExportFailure,
  makeVideoExport,
  type VideoExport,
} from '../../../project/exportWorkflow/videoExport'
import { isReplacedBy } from '../../../project/outputNames'
import type { OpenProject } from '../../../project/work'
import { askBeforeReplacing, type FilesToReplace, replaceFiles } from '../../tiktok/replaceWaiting'
import { listAcceptedAt, listWaitingAt } from '../../tiktok/waitingVideos'
import { type EditorAsset, type EditorDocument, findAsset } from '../document/editorDocument'
import { heardClips, shownClips } from '../document/shownClips'
import { buildExportClips } from './exportClips'
import { exportedPhoto } from './exportedPhoto'
import { exportFileStem, isAudioOnlyFormat } from './exportFormats'
import { exportNews, tellFailure } from './outcomeToast'

/** The export of the editor's video, and what came of the last one. */
export interface DocumentExport extends VideoExport<{ path: string }> {
  project: OpenProject
  /** The user is just asked what becomes of an earlier file, or where to save it. */
  question: Atom<symbol | null>
  /** Why there was nothing to export. */
  refusal: Atom<'noClips' | 'noAudio' | null>
  /** Where it has no picture; the context of the texts on it. */
  only: Atom<'sound' | undefined>
  /** How much is made, from 0 to 100. */
  percent: Atom<number>
  /** The last file that was made or begun. */
  file: Atom<string | null>
  /** The editor is open, and says itself how an export went. */
  isShown: Atom<boolean>
  /** The user has closed the dialog, and goes on with something else meanwhile. */
  isAside: Atom<boolean>
}

export const makeDocumentExport = (project: OpenProject): DocumentExport => ({
  project,
  ...makeVideoExport(() => {}),
  question: createAtom<symbol | null>(null),
  refusal: createAtom<'noClips' | 'noAudio' | null>(null),
  only: createAtom<'sound' | undefined>(undefined),
  percent: createAtom(0),
  file: createAtom<string | null>(null),
  isShown: createAtom(false),
  isAside: createAtom(false),
})

/** Exports the document as it is now, once the user has said where to. */
export async function exportDocument(
  own: DocumentExport,
  document: EditorDocument,
  projectName: string,
  format: ExportFormat,
): Promise<void> {
  if (own.question.get() || own.run.get()) return
  const isAudioOnly = isAudioOnlyFormat(format)
  own.only.set(isAudioOnly ? 'sound' : undefined)
  const shown = shownClips(document).map(({ clip }) => clip)
  const heard = heardClips(document).map(({ clip }) => clip)
  const used = isAudioOnly ? heard : [...shown, ...heard]
  if (used.length === 0) {
    return own.refusal.set(isAudioOnly && shown.length > 0 ? 'noAudio' : 'noClips')
  }
  const assets = new Set(used.flatMap(({ assetId }) => findAsset(document, assetId) ?? []))
  const findFaults = async () => (await Promise.all([...assets].map(findFault))).flat()
  const failures = await findFaults()
  if (failures.length > 0) {
    return own.summary.set({ total: 1, done: 0, files: 0, paths: [], failures, isComplete: false })
  }
  const question = Symbol()
  own.question.set(question)
  const target = await findPlace(own, projectName, format).catch((error) => {
    reportError('editor_export_crashed', error, { format })
    return null
  })
  if (own.question.get() === question) {
    own.question.set(null)
    if (target) await exportTo(own, document, target, format, findFaults)
  } // else the project was closed meanwhile
  target?.earlier.end()
}

/** A file may be gone since it was last looked at. */
async function findFault({ filePath, name, fault }: EditorAsset): Promise<ExportFailure[]> {
  const path = filePath ?? name
  if (fault) return [{ path, name, problem: fault === 'PROBE_FAILED' ? 'DAMAGED' : fault }]
  const isThere = filePath !== null && (await invokeFsExists(filePath).catch(() => false))
  return isThere ? [] : [{ path, name, problem: 'FILE_GONE' }]
}

interface ExportTarget {
  path: string
  /** What the new file takes the place of: that of its path, and one that TikTok is yet to show. */
  replaced: string[]
  earlier: FilesToReplace
}

/** Null where nothing is to be exported. */
async function findPlace(
  own: DocumentExport,
  projectName: string,
  format: ExportFormat,
): Promise<ExportTarget | null> {
  const { dir } = own.project
  const folder = joinHostPath(dir, EDITOR_VIDEOS_DIR)
  const names = await invokeFsReaddir(folder).catch(() => []) // the user may save it on another drive
  const taken = new Map(names.map((name) => [nameKey(name), name]))
  const earlier: string[] = []
  const free = freeName(exportFileStem(projectName), `.${format}`, (wanted) => {
    const name = taken.get(nameKey(wanted))
    if (name) earlier.push(joinHostPath(folder, name))
    return name !== undefined
  })
  const last = own.file.get() // the user may have named it otherwise
  if (last?.endsWith(`.${format}`)) earlier.push(last)
  const waiting = await listWaitingAt(earlier)
  const latest = earlier.findLast((path) => waiting.some((video) => isReplacedBy(path, video.path)))
  if (latest) {
    const asked = await askBeforeReplacing(dir, [latest])
    if (!asked) return null
    if (!asked.isKept(latest)) return { path: latest, replaced: [latest], earlier: asked }
  }
  const path = await invokeDialogSave({
    title: i18n.t('videoEditor.export', { context: own.only.get() }),
    defaultPath: joinHostPath(folder, free),
    filters: [{ name: format.toUpperCase(), extensions: [format] }],
  })
  if (!path) return null
  const accepted = await listAcceptedAt(earlier).catch(() => [])
  const posted = earlier.findLast((path) =>
    accepted.some(({ videoPath }) => isReplacedBy(path, videoPath)),
  )
  const replaced = posted && posted !== path ? [path, posted] : [path]
  const files = replaceFiles(dir, replaced)
  return { path: files.isKept(path) ? joinHostPath(folder, free) : path, replaced, earlier: files }
}

/** Elsewhere, the file manager would take the keyboard from what the user is typing. */
const isInFront = () => document.hasFocus()

async function exportTo(
  own: DocumentExport,
  document: EditorDocument,
  { path, replaced, earlier }: ExportTarget,
  format: ExportFormat,
  findFaults: () => Promise<ExportFailure[]>,
) {
  const isCancelled = () => own.run.get()?.isCancelled !== false
  /** The summary knows of the new file alone. */
  async function findCauses({ file, problem }: TaskResult): Promise<ExportFailure[]> {
    const newFile = { path, name: baseName(path) }
    const isGone = problem === 'FILE_GONE'
    if (isGone || problem === 'PROJECT_GONE') {
      const isFolderThere = await invokeFsExists(own.project.dir).catch(() => false)
      if (!isFolderThere) return [{ ...newFile, problem: 'PROJECT_GONE' }]
      if (!isGone) return [{ ...newFile, problem: 'NO_ANSWER' }] // saved on a drive that was unplugged
    }
    if (file) return [{ path: file, name: baseName(file), problem }]
    return isGone ? findFaults() : []
  }
  let causes: ExportFailure[] = []
  own.percent.set(0)
  own.file.set(path)
  await exportVideos(own, [{ path }], {
    async make(_, taskId) {
      const stopListening = onHostEvent('editor:export_progress', ({ task_id, percent }) => {
        if (task_id === taskId) own.percent.set(percent)
      })
      const stopDrawing = onHostEvent('editor:draw_photo', (photo) =>
        exportedPhoto(document, photo),
      )
      try {
        const clips = await buildExportClips(document, isAudioOnlyFormat(format), isCancelled)
        if (isCancelled()) throw new Error('cancelled before the host knew of it')
        const result = await invokeEditorExport(taskId, { clips, output_path: path, format })
        if (result.success) earlier.release(replaced)
        causes = await findCauses(result)
        return result
      } finally {
        stopListening()
        stopDrawing()
      }
    },
    reportFailure: (_, error) => reportError('editor_export_failed', error, { format }),
  })
  const summary = own.summary.get()
  if (summary?.missing) return own.summary.set(null) // the user knows: they have cancelled it
  const [isAside, isShown] = [own.isAside.get(), own.isShown.get()]
  // What lies in the project is found by all its tools, and the file manager would cover the way there.
  const isElsewhere = !isWithin(own.project.dir, path)
  if (summary?.isComplete && isElsewhere && isInFront() && !isAside) {
    inBackground(invokeShellReveal(path))
  }
  if (summary && causes.length > 0) own.summary.set({ ...summary, failures: causes })
  const told = own.summary.get()
  if (isAside && told) {
    // A dialog would take what the user is typing.
    if (isShown) own.summary.set(null)
    if (told.isComplete) exportNews.set({ project: own.project, path })
  }
  if (told?.isComplete === false && (isAside || !isShown)) tellFailure(told, own.only.get())
}
