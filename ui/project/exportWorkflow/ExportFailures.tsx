import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { CANVAS_LIST } from '../../kit/canvas/markers'
import { Alert, AlertDescription, AlertTitle } from '../../kit/content/Alert'
import { useFileProblemText } from '../../media/fileProblems'
import type { ExportFailure } from './videoExport'

export interface ExportFailuresProps {
  failures: ExportFailure[]
  title?: string
  /** Says that the export has ended with the video of this name. */
  stopped?(name: string): string
  /** What to do about a file that is gone, where no list says it. */
  fileGone?: string
}

/** Names each video of which something is missing, and why. */
export function ExportFailures({ failures, title, stopped, fileGone }: ExportFailuresProps) {
  const { t } = useTranslation()
  const problemText = useFileProblemText()

  function reasonOf({ parts, fault, problem }: ExportFailure) {
    if (fileGone && problem === 'FILE_GONE') return fileGone
    if (fault) return t(`exportWorkflow.fault.${fault}`)
    const reason = problemText(problem)
    if (!parts) return reason ?? t('sceneDetector.error')
    return `${t('sceneDetector.splitPartial', parts)}. ${reason ?? ''}`
  }

  return (
    <Alert variant="error" className={`max-h-44 shrink-0 ${CANVAS_LIST}`}>
      <TriangleAlert aria-hidden />
      <AlertTitle>{title ?? t('sceneWorkflow.notSaved')}</AlertTitle>
      <AlertDescription>
        <ul className="grid gap-1">
          {failures.map((failure) => (
            <li key={failure.path} className="wrap-anywhere">
              {stopped && !failure.fault ? (
                `${stopped(failure.name)} ${problemText(failure.problem) ?? ''}`
              ) : (
                <>
                  <strong className="font-medium text-foreground">{failure.name}</strong>:{' '}
                  {reasonOf(failure)}
                </>
              )}
            </li>
          ))}
        </ul>
      </AlertDescription>
    </Alert>
  )
}
