import { createAtom, type ReadonlyAtom, useAtom } from '@xstate/store-react'
import type { ExportFormat } from '../../../../common/editor'
import { invokeEditorTrashOtherMedia } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { cancelRun, exportPhase } from '../../../project/exportWorkflow/videoExport'
import { type News, type ProjectWork, type RunningWork, useWork } from '../../../project/work'
import { type Assistant, makeAssistant } from '../assistant/work/assistant'
import { type CopiedClip, copiesOf, deleteClips } from '../document/clipList'
import { timelineEndSec } from '../document/clipTimes'
import type { EditorDocument } from '../document/editorDocument'
import { pasteIn } from '../document/filmRow'
import { type DocumentExport, exportDocument, makeDocumentExport } from '../export/exportDocument'
import { followTools } from '../media/toolChanges'
import { withVoiceNames } from '../media/voiceNames'
import { type DocumentSteps, makeDocumentSteps } from './documentSteps'
import { clipboard, followCopiedFiles, takeFilesAlong } from './editorClipboard'
import { EditorClock } from './editorClock'
import { changeMediaView } from './editorView'
import { fileFinder, hideFound } from './lostFiles'
import { importFiles } from './mediaFiles'
import { copyOutsideMedia, markGone, noteImports, watchMedia } from './projectMedia'
import { keepScene, loadScene, type SaveStatus } from './sceneFile'

export interface EditorWork extends RunningWork {
  document: ReadonlyAtom<EditorDocument>
  /** The title of the video, which is no part of the steps back. */
  projectName: ReadonlyAtom<string>
  saveStatus: ReadonlyAtom<SaveStatus>
  canUndo: ReadonlyAtom<boolean>
  canRedo: ReadonlyAtom<boolean>
  clock: EditorClock
  exporting: DocumentExport
  assistant: Assistant
  actions: EditorActions
}

export interface EditorActions
  extends Pick<DocumentSteps, 'edit' | 'editLive' | 'endGesture' | 'undo' | 'redo'> {
  rename(projectName: string): void
  /** Adds them to the library. */
  importFiles(paths: string[]): Promise<string[]>
  /** Has the user show where a file is now. All clips that use it keep their cuts. */
  findFile(assetId: string): Promise<void>
  copy(clipIds: string[]): void
  cut(clipIds: string[]): void
  /** At the playhead, with the files that this project doesn't have. */
  paste(): Promise<void>
  /** Makes a file of the video, wherever the user says. */
  exportAs(format: ExportFormat): Promise<void>
  cancelExport(): void
  /** The user has read how the last one went. */
  closeExport(): void
}

/** The video that the user edits in a project, whatever screen they are on. */
export const editorWork: ProjectWork<EditorWork> = {
  lossKey: 'videoEditor.exportDialog.stops',
  async start(project) {
    const stored = await loadScene(project)
    const document = createAtom(stored.document)
    const projectName = createAtom(stored.projectName)
    const clock = new EditorClock()
    let end = timelineEndSec(stored.document.clips)
    const { canUndo, canRedo, ...steps } = makeDocumentSteps(document, () => {
      // What is added behind a video that has become shorter would be alone on black. Lanes that are just hidden count.
      const before = end
      end = timelineEndSec(document.get().clips)
      if (end < clock.currentTime && clock.currentTime <= before) clock.seek(end)
    })
    const saving = keepScene(project.dir, document, projectName, stored.isNew)
    if (!stored.isNew) {
      const ids = document.get().assets.map(({ id }) => id)
      inBackground(invokeEditorTrashOtherMedia(project.dir, ids))
    }
    const stopWatching = watchMedia(project.dir, document, saving.saveAgain)
    const stopFollowing = followTools(project.dir, document)
    const copies = copyOutsideMedia(project.dir, document)
    let copied: CopiedClip[] | undefined
    const copy = (clipIds: string[]) => {
      const latest = copiesOf(document.get(), clipIds)
      if (latest.length === 0) return
      copied = latest
      clipboard.set(latest)
    }
    const exporting = makeDocumentExport(project)
    const assistant = makeAssistant({ document, clock, edit: steps.edit })
    const cancelExport = () => cancelRun(exporting.run)
    const news = createAtom<News | null>(null)
    function tellExport() {
      const summary = exporting.summary.get()
      if (!summary) return // cancelled, or told already
      const outcome = summary.isComplete ? 'successTitle' : 'errorTitle'
      const text = i18n.t(`videoEditor.exportDialog.${outcome}`, { context: exporting.only.get() })
      // To a user who is elsewhere, a message of its own leads on with the file.
      news.set(exporting.isShown.get() ? { text } : {})
    }
    const hearing = assistant.hasNews.subscribe((isNew) => {
      const text = `${i18n.t('videoEditor.aiPanel.title')}: ${i18n.t('videoEditor.aiPanel.news')}`
      if (isNew && !exporting.isShown.get()) news.set({ text })
    })
    return {
      document,
      projectName,
      saveStatus: saving.status,
      canUndo,
      canRedo,
      clock,
      exporting,
      assistant,
      actions: {
        ...steps,
        rename: (name) => projectName.set(name),
        async importFiles(paths) {
          const ids: string[] = []
          for await (const files of importFiles(paths)) {
            const imported = withVoiceNames(files, project.id)
            await noteImports(project.dir, imported)
            document.set((all) => ({ ...all, assets: [...all.assets, ...imported] }))
            ids.push(...imported.map(({ id }) => id))
          }
          return ids
        },
        findFile: fileFinder(project.dir, document, steps.edit),
        copy,
        cut(clipIds) {
          copy(clipIds)
          steps.edit(deleteClips, clipIds)
        },
        async paste() {
          const [clips, sec] = [clipboard.get(), clock.currentTime]
          await takeFilesAlong(project.dir, document, clips)
          steps.edit(pasteIn, clips, sec)
        },
        async exportAs(format) {
          await exportDocument(exporting, document.get(), projectName.get(), format)
          tellExport()
          markGone(document, exporting.summary.get()?.failures ?? [])
        },
        cancelExport,
        closeExport() {
          exporting.refusal.set(null)
          exporting.summary.set(null)
        },
      },
      phase: createAtom(() => {
        const phase = exportPhase(exporting)
        if (phase !== 'busy' && assistant.isWorking.get()) return 'awaiting'
        // How an export went is told until the user closes it.
        const isTelling = exporting.summary.get() !== null || assistant.hasNews.get()
        return phase === 'idle' && (isTelling || copies.isCopying.get()) ? 'settling' : phase
      }),
      news,
      stop() {
        hearing.unsubscribe()
        stopFollowing()
        exporting.question.set(null)
        cancelExport()
        assistant.stop()
        clock.pause()
        changeMediaView({ query: '' })
        hideFound()
        copies.stop()
        stopWatching()
        if (clipboard.get() === copied) followCopiedFiles(document.get())
        saving.stop()
      },
    }
  },
}

/** What a screen shows of the document; it is drawn anew only when that changes. */
export const useEditorDocument = <Value>(
  select: (document: EditorDocument) => Value,
  isSame?: (one: Value, other: Value) => boolean,
): Value => useAtom(useWork(editorWork).document, select, isSame)
