import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { Button } from '../../kit/controls/Button'
import { Confirmation } from '../../kit/overlays/Confirmation'
import { isAllDone } from './exportPlan'
import { useExportWorkflow } from './exportWorkflow'
import { useLeadTo } from './useLeadTo'

interface ExportNodeProps {
  /** What the button says. */
  action: string
  /** No video can be exported now. */
  disabled: boolean
  /** What those that are due will be; or in red, what is in the way of all. */
  prospect: string | { obstacle: string }
  /** Asked where the user has not worked on some: whether these are meant too. */
  question: { title: string; description: string; all: string; ready: string }
  /** How the files are written. */
  children: ReactNode
}

/** Exports the videos that are new or have changed, and the others on request. */
export function ExportNode(props: ExportNodeProps) {
  const { action, disabled, question, children } = props
  const { t } = useTranslation()
  const { texts, plan, run, isBusy, onExport } = useExportWorkflow()
  const { due, untouched, done } = plan
  const [isAsking, setAsking] = useState(false)
  const leadTo = useLeadTo()

  function begin(videos: { path: string }[]) {
    setAsking(false)
    onExport(videos.map(({ path }) => path))
    leadTo('results')
  }

  const hasAll = isAllDone(plan)
  return (
    <NodeFrame label={t(`${texts}.tabExport`)} className="w-[480px]">
      <TargetHandle position="top" />
      <NodeCard className="gap-3 p-4">
        {children}
        <Prospect {...props} />
        <div className="flex gap-2">
          {(run || !hasAll) && (
            <Button
              className="grow"
              disabled={disabled || due.length === 0}
              onClick={() => (untouched.length === 0 ? begin(due) : setAsking(true))}
            >
              {action}
            </Button>
          )}
          {!run && done.length > 0 && (
            <Button
              variant="outline"
              className={hasAll ? 'grow' : ''}
              disabled={disabled}
              onClick={() => begin(done)}
            >
              {t('exportWorkflow.again', { count: done.length })}
            </Button>
          )}
        </div>
      </NodeCard>
      <ColoredSourceHandle position="right" />
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={question.title}
        description={question.description}
        cancel={t('editWorkflow.cancel')}
      >
        <Button variant="outline" disabled={isBusy} onClick={() => begin([...due, ...untouched])}>
          {question.all}
        </Button>
        <Button disabled={isBusy} onClick={() => begin(due)}>
          {question.ready}
        </Button>
      </Confirmation>
    </NodeFrame>
  )
}

/** How many videos an export would make, and how many need none. */
function Prospect({ prospect }: ExportNodeProps) {
  const { t } = useTranslation()
  const { plan } = useExportWorkflow()
  if (typeof prospect === 'object') {
    return <p className="wrap-anywhere text-destructive-foreground text-sm">{prospect.obstacle}</p>
  }
  const count = plan.done.length
  return (
    <p className="text-muted-foreground text-sm">
      {isAllDone(plan)
        ? t('exportWorkflow.allDone', { count })
        : `${prospect} ${count > 0 ? t('exportWorkflow.othersDone', { count }) : ''}`}
    </p>
  )
}
