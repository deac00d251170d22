import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { i18n } from '../../../i18n/i18n'
import { fileProblemText } from '../../../media/fileProblems'
import type { ExportFailure, ExportSummary } from '../../../project/exportWorkflow/videoExport'
import type { OpenProject } from '../../../project/work'

/** Of how the last export went. */
export const OUTCOME_TOAST = 'editor-export'

/** For a user who is elsewhere, and may open another project before they are back in the editor. */
export function tellFailure({ failures }: ExportSummary, context: 'sound' | undefined): void {
  const reasonOf = ({ problem }: ExportFailure) =>
    problem === 'FILE_GONE'
      ? i18n.t('videoEditor.exportDialog.fileGone')
      : (fileProblemText(problem) ?? i18n.t('sceneDetector.error'))
  const reasons = failures.map((failure) => `${failure.name}: ${reasonOf(failure)}`)
  toast.error(i18n.t('videoEditor.exportDialog.errorTitle', { context }), {
    id: OUTCOME_TOAST,
    description: reasons.join(' '),
    action: undefined, // that of an earlier export
    cancel: { label: i18n.t('videoEditor.exportDialog.close'), onClick() {} },
    duration: Infinity,
  })
}

interface ExportedFile {
  project: OpenProject
  path: string
}

/** A file that is finished while the user does something else, until `ExportNews` tells them. */
export const exportNews = createAtom<ExportedFile | null>(null)

/** For the editor, which tells it too. */
export const hideOutcome = () => void toast.dismiss(OUTCOME_TOAST)
