import { Info } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectFile } from '../../../common/projects'
import { joinHostPath } from '../../client/ipcClient'
import { ColoredSourceHandle, TargetHandle } from '../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { focusNode } from '../../kit/canvas/useLeadToStep'
import { Alert, AlertDescription, AlertTitle } from '../../kit/content/Alert'
import { JobEmpty } from '../../kit/job/JobEmpty'
import { JobFinished } from '../../kit/job/JobFinished'
import { LazyThumbnail } from '../../media/LazyThumbnail'
import { MediaPreviewDialog } from '../../media/MediaPreviewDialog'
import { OpenFolderButton } from '../../media/OpenFolderButton'
import { useReveal } from '../../media/useReveal'
import { useOpenProject } from '../activeProject'
import { FirstNextStep } from '../nextStep/NextStepButton'
import { ExportFailures, type ExportFailuresProps } from './ExportFailures'
import { ExportProgress } from './ExportProgress'
import { useExportWorkflow } from './exportWorkflow'

interface ResultsNodeProps extends Omit<ExportedProps, 'areNew'> {
  /** How much there is to export of each video; without it, they count alike. */
  secs?: number[]
  /** Tells what could not be exported, where that takes other words than usual. */
  failureTexts?: Omit<ExportFailuresProps, 'failures'>
}

/** How an export goes, and what has been exported. */
export function ResultsNode(props: ResultsNodeProps) {
  const { secs, failureTexts, ...exported } = props
  const { t } = useTranslation()
  const { texts, run, summary, hasNews, onCancel, files } = useExportWorkflow()
  const title = t(`${texts}.tabResults`)
  function cancel() {
    focusNode('results') // the button goes
    onCancel()
  }
  return (
    <NodeFrame label={title} step={{ title }}>
      <TargetHandle position="left" />
      <NodeCard className="h-[max(480px,100cqh-430px)] gap-3 p-4">
        {summary && summary.failures.length > 0 && (
          <ExportFailures failures={summary.failures} {...failureTexts} />
        )}
        {summary?.missing ? <Cancelled {...summary} missing={summary.missing} /> : null}
        {run ? (
          <ExportProgress run={run} secs={secs ?? run.videos.map(() => 1)} onCancel={cancel} />
        ) : files.length > 0 ? (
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
  /** Where the files are in the project. */
  folder: string
  /** The second of which their pictures are. */
  moment?: number
  /** The user has waited for them. */
  areNew?: boolean
  /** What else can be done with all of them. */
  children: ReactNode
}

function Exported({ title, folder, moment, areNew, children }: ExportedProps) {
  const { t } = useTranslation()
  const { id, files, pathsInOrder, summary, plan } = useExportWorkflow()
  const latest = summary?.paths.length ? summary.paths : pathsInOrder
  const { dir } = useOpenProject()
  const reveal = useReveal()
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
            paths={latest}
            unit="video"
            workflow={id}
            isDue={plan.due.length === 0 && (summary !== null || plan.untouched.length === 0)}
          />
        }
      >
        <OpenFolderButton path={joinHostPath(dir, folder)} />
        {children}
      </JobFinished>
      <MediaPreviewDialog file={previewed} files={files} onClose={() => setPreviewed(null)} />
    </>
  )
}
