/*
 * Shows the last step of an export in whichever state it is: running, cancelled, partly failed,
 * finished or not yet begun. `ResultsNode` reads `run`, `summary` and `files` from the workflow
 * context and picks the parts to show; notices about failures and a cancelled export can stand
 * above the progress or the list. `Exported` lists the files, opens them in a preview and offers
 * the next step.
 */
import { Info } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectFile } from '../../../common/projects'
import { ColoredSourceHandle, TargetHandle } from '../../kit/canvas/handles'
import { CANVAS_COLUMN } from '../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { focusNode } from '../../kit/canvas/useLeadToStep'
import { Alert, AlertDescription, AlertTitle } from '../../kit/content/Alert'
import { JobEmpty } from '../../kit/job/JobEmpty'
import { JobFinished } from '../../kit/job/JobFinished'
import { LazyThumbnail } from '../../media/LazyThumbnail'
import { MediaPreviewDialog } from '../../media/MediaPreviewDialog'
import { useReveal } from '../../media/useReveal'
import { FirstNextStep } from '../nextStep/NextStepButton'
import { ExportFailures, type ExportFailuresProps } from './ExportFailures'
import { ExportProgress } from './ExportProgress'
import { useExportWorkflow } from './exportWorkflow'

/**
 * `areNew` is left out because `ResultsNode` works it out from the context; the other props of
 * `Exported` are passed through.
 */
interface ResultsNodeProps extends Omit<ExportedProps, 'areNew'> {
  /** How much there is to export of each video; without it, they count alike. */
  secs?: number[]
  /** Tells what could not be exported, where that takes other words than usual. */
  failureTexts?: Omit<ExportFailuresProps, 'failures'>
  /** What else can be done with all of them. */
  children: ReactNode
}

/** How an export goes, and what has been exported. */
export function ResultsNode(props: ResultsNodeProps) {
  // Without `secs` each video weighs 1, so with 4 videos, one done and the second half way, the
  // bar stands at (1 + 0.5) / 4 = 37.5 percent.
  const { secs, failureTexts, children, ...exported } = props
  const { t } = useTranslation()
  const { texts, run, summary, hasNews, onCancel, files } = useExportWorkflow()
  const title = t(`${texts}.tabResults`)
  // Files of earlier exports give way to the progress during a run, and the actions for all of
  // them go too. With neither a run nor files, the empty hint appears unless a summary exists
  // whose `missing` is zero; then the failures, if there are any, speak for themselves.
  const hasResults = !run && files.length > 0
  function cancel() {
    // The focus moves before the cancel is requested, so that keyboard users don't lose their
    // place.
    focusNode('results') // the button goes
    onCancel()
  }
  return (
    <NodeFrame label={title} step={{ title }} actions={hasResults && children}>
      <TargetHandle position="left" />
      <NodeCard className={`gap-3 p-4 ${CANVAS_COLUMN}`}>
        {summary && summary.failures.length > 0 && (
          <ExportFailures failures={summary.failures} {...failureTexts} />
        )}
        {summary?.missing ? <Cancelled {...summary} missing={summary.missing} /> : null}
        {run ? (
          <ExportProgress run={run} secs={secs ?? run.videos.map(() => 1)} onCancel={cancel} />
        ) : hasResults ? (
          <Exported areNew={hasNews && summary?.isComplete} {...exported} />
        ) : (
          (!summary || summary.missing) && <JobEmpty>{t(`${texts}.resultsEmpty`)}</JobEmpty>
        )}
      </NodeCard>
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
  )
}

/** What is missing since the user has cancelled an export. */
function Cancelled({ files, missing }: { files: number; missing: number }) {
  // The total is put together here: 3 files made and 2 missing read as 3 of 5, with 2 as the
  // `count` that selects the plural form.
  const { t } = useTranslation()
  return (
    <Alert variant="info">
      <Info aria-hidden />
      <AlertTitle>{t('exportWorkflow.cancelledTitle')}</AlertTitle>
      <AlertDescription>
        {t('exportWorkflow.cancelled', { done: files, total: files + missing, count: missing })}
      </AlertDescription>
    </Alert>
  )
}

interface ExportedProps {
  title: string
  /** The second of which their pictures are. */
  moment?: number
  /** The user has waited for them. */
  areNew?: boolean
}

function Exported({ title, moment, areNew }: ExportedProps) {
  const { t } = useTranslation()
  // `newPaths` is null unless the latest export made only part of the files at hand. The next step
  // then takes just those new ones and is told so by `isPart`; otherwise it takes all of
  // `pathsInOrder`.
  const { id, files, pathsInOrder, newPaths, due } = useExportWorkflow()
  const reveal = useReveal()
  // Null keeps nothing in the preview; closing the dialog sets it back.
  const [previewed, setPreviewed] = useState<ProjectFile | null>(null)
  return (
    <>
      <JobFinished
        title={title}
        results={files.map((file) => ({
          id: file.path,
          name: file.name,
          picture: <LazyThumbnail path={file.path} moment={moment} />,
          onOpen: () => setPreviewed(file),
          onReveal: () => reveal(file.path),
        }))}
        labels={{ open: t('mediaPool.play'), reveal: t('output.reveal') }}
        areNew={areNew}
        next={
          <FirstNextStep
            paths={newPaths ?? pathsInOrder}
            isPart={newPaths !== null}
            unit="video"
            workflow={id}
            isDue={due === 'next'}
          />
        }
      />
      <MediaPreviewDialog file={previewed} files={files} onClose={() => setPreviewed(null)} />
    </>
  )
}
