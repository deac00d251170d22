import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { useIsInView } from '../../kit/canvas/useLeadToStep'
import { Button } from '../../kit/controls/Button'
import type { VideoFault } from '../../media/videoFiles'
import { useStepTexts } from '../useStepTexts'
import { useExportWorkflow } from './exportWorkflow'

interface EditNodeProps {
  label: string
  /** How many of the videos the user has worked on. */
  summary: string
  videos: { path: string; fault?: VideoFault }[]
  onEdit(path: string): void
  /** What can be done without the editor. */
  action?: ReactNode
  /** Say what the editor is good for. */
  children: ReactNode
}

/** What the user has made of the videos so far, and the way to their editor. */
export function EditNode(props: EditNodeProps) {
  const { label, summary, videos, onEdit, action, children } = props
  const { t } = useTranslation()
  const { texts, plan, due } = useExportWorkflow()
  const isInView = useIsInView('edit') // else a signpost to it stands out
  const first = plan.untouched[0] ?? videos.find(({ fault }) => !fault)
  return (
    <NodeFrame
      label={label}
      step={useStepTexts(`${texts}.step2`)}
      actions={<p className="text-muted-foreground text-sm">{summary}</p>}
    >
      <TargetHandle position="left" />
      <NodeCard className="gap-3 p-4">
        <ul className="grid grid-cols-2 gap-x-6 gap-y-2">{children}</ul>
        <div className="flex items-start justify-between gap-3">
          <div className="min-w-0 grow">{action}</div>
          <Button
            variant={due === 'edit' && isInView ? 'default' : 'outline'}
            disabled={!first}
            onClick={() => first && onEdit(first.path)}
          >
            {t(`${texts}.openEditor`)}
          </Button>
        </div>
      </NodeCard>
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
  )
}
