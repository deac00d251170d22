import { toast } from 'sonner'
import { invokeShellReveal } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { baseName } from '../../../kit/format'
import { fileProblemText } from '../../../media/fileProblems'
import type { ExportFailure, ExportSummary } from '../../../project/exportWorkflow/videoExport'

const TOAST = 'editor-export-failed'

/** For a user who is elsewhere, and may open another project before they are back in the editor. */
export function tellFailure({ failures }: ExportSummary): void {
  const reasonOf = ({ problem }: ExportFailure) =>
    problem === 'FILE_GONE'
      ? i18n.t('videoEditor.exportDialog.fileGone')
      : (fileProblemText(problem) ?? i18n.t('sceneDetector.error'))
  const reasons = failures.map((failure) => `${failure.name}: ${reasonOf(failure)}`)
  toast.error(i18n.t('videoEditor.exportDialog.errorTitle'), {
    id: TOAST,
    description: reasons.join(' '),
    cancel: { label: i18n.t('videoEditor.exportDialog.close'), onClick() {} },
    duration: Infinity,
  })
}

export const tellSuccess = (path: string): void =>
  void toast.success(i18n.t('videoEditor.exportDialog.successTitle'), {
    description: baseName(path),
    action: {
      label: i18n.t('videoEditor.exportDialog.openFolder'),
      onClick: () => inBackground(invokeShellReveal(path)),
    },
    duration: 10_000,
  })

export const hideFailure = () => void toast.dismiss(TOAST)
