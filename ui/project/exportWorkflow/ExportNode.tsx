import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { Button } from '../../kit/controls/Button'
import { Confirmation } from '../../kit/overlays/Confirmation'
import { useExportWorkflow } from './exportWorkflow'
import { useLeadTo } from './useLeadTo'

interface ExportNodeProps {
  /** What the button says. */
  action: string
  disabled: boolean
  /** All of it has been exported. */
  isDone: boolean
  /** The user has worked on each of the videos; otherwise they are asked which ones they want. */
  areAllReady: boolean
  question: { title: string; description: string; all: string; ready: string }
  onExportAll(): void
  onExportReady(): void
  /** How the files are written, and what they will be. */
  children: ReactNode
}

/** Exports the videos. */
export function ExportNode(props: ExportNodeProps) {
  const { action, disabled, isDone, areAllReady, question, onExportAll, onExportReady } = props
  const { t } = useTranslation()
  const { texts, isBusy } = useExportWorkflow()
  const [isAsking, setAsking] = useState(false)
  const leadTo = useLeadTo()

  function begin(exportVideos: () => void) {
    setAsking(false)
    exportVideos()
    leadTo('results')
  }

  return (
    <NodeFrame label={t(`${texts}.tabExport`)} className="w-[480px]">
      <TargetHandle position="top" />
      <NodeCard className="gap-3 p-4">
        {props.children}
        <Button
          variant={isDone ? 'outline' : 'default'}
          disabled={disabled}
          onClick={() => (areAllReady ? begin(onExportReady) : setAsking(true))}
        >
          {action}
        </Button>
      </NodeCard>
      <ColoredSourceHandle position="right" />
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={question.title}
        description={question.description}
        cancel={t('editWorkflow.cancel')}
      >
        <Button variant="outline" disabled={isBusy} onClick={() => begin(onExportAll)}>
          {question.all}
        </Button>
        <Button disabled={isBusy} onClick={() => begin(onExportReady)}>
          {question.ready}
        </Button>
      </Confirmation>
    </NodeFrame>
  )
}
