import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { TargetHandle } from '../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { useIsInView } from '../../kit/canvas/useLeadToStep'
import type { MadeFiles, WorkflowId } from '../tools'
import { NextStepRow } from './NextStepRow'
import { useNextStep } from './useNextStep'

interface NextStepNodeProps {
  /** What the workflow has made. */
  paths: string[]
  unit: MadeFiles
  /** The workflow's own id. */
  workflow: WorkflowId
  /** The user has nothing else to do there. */
  isDue?: boolean
  /** It stands beside the results, and not below them. */
  isBeside?: boolean
}

/** The last node of a workflow: it hands what was made to another tool. */
export function NextStepNode(props: NextStepNodeProps) {
  const { paths, unit, workflow, isDue, isBeside } = props
  const { t } = useTranslation()
  const targets = useNextStep().targetsOf(workflow, unit)
  const isInView = useIsInView('next') // else the first button stands beside what was made
  const lead =
    paths.length > 0
      ? t(`nextStep.lead.${unit}`, { count: paths.length })
      : t(`nextStep.empty.${unit}`)
  return (
    <NextStepFrame isBeside={isBeside}>
      <p className="text-sm">{lead}</p>
      {targets.map((target, index) => (
        <NextStepRow
          key={target.id}
          {...target}
          paths={paths}
          isDue={isDue && isInView && index === 0}
        />
      ))}
    </NextStepFrame>
  )
}

interface NextStepFrameProps extends Pick<NextStepNodeProps, 'isBeside'> {
  children: ReactNode
}

export function NextStepFrame({ isBeside = false, children }: NextStepFrameProps) {
  const title = useTranslation().t('nextStep.tab')
  return (
    <NodeFrame
      label={title}
      step={{ title }}
      className={isBeside ? undefined : '[--step-head:28px]'}
    >
      <TargetHandle position={isBeside ? 'left' : 'top'} />
      <NodeCard className="gap-3 p-4">{children}</NodeCard>
    </NodeFrame>
  )
}
