import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { VIDEOS_DIR } from '../../../common/projects'
import { joinHostPath } from '../../client/ipcClient'
import { TargetHandle } from '../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { OpenFolderButton } from '../../media/OpenFolderButton'
import { useOpenProject } from '../activeProject'
import type { MadeFiles, WorkflowId } from '../tools'
import { NextStepRow } from './NextStepRow'
import { useNextStepTexts } from './nextStepTexts'
import { useNextStep } from './useNextStep'

interface NextStepNodeProps {
  /** What the workflow has made. */
  paths: string[]
  unit: MadeFiles
  /** The workflow's own id. */
  workflow: WorkflowId
  arrowFrom?: FrameProps['arrowFrom']
}

/** The last node of a workflow: it hands what was made to another tool. */
export function NextStepNode({ paths, unit, workflow, arrowFrom }: NextStepNodeProps) {
  const { t } = useTranslation()
  const targets = useNextStep().targetsOf(workflow, unit)
  const lead =
    paths.length > 0
      ? t(`nextStep.lead.${unit}`, { count: paths.length })
      : t(`nextStep.empty.${unit}`)
  return (
    <NextStepFrame arrowFrom={arrowFrom}>
      {targets.length > 0 ? (
        <>
          <p className="text-sm">{lead}</p>
          {targets.map((target) => (
            <NextStepRow key={target.id} {...target} paths={paths} />
          ))}
        </>
      ) : (
        <ReadyToPost count={paths.length} />
      )}
    </NextStepFrame>
  )
}

interface FrameProps {
  /** The side on which the step before it stands. */
  arrowFrom?: 'left' | 'top'
  children: ReactNode
}

export const NextStepFrame = ({ arrowFrom = 'left', children }: FrameProps) => (
  <NodeFrame label={useTranslation().t('nextStep.tab')} className="w-[440px]">
    <TargetHandle position={arrowFrom} />
    <NodeCard className="gap-3 p-4">{children}</NodeCard>
  </NodeFrame>
)

/** While no other tool takes videos; voice-overs always have the pools to go to. */
function ReadyToPost({ count }: { count: number }) {
  const texts = useNextStepTexts()
  const { dir } = useOpenProject()
  if (count === 0) return <p className="text-muted-foreground text-sm">{texts.readyLater}</p>
  return (
    <>
      <p className="text-sm">{texts.ready(count)}</p>
      <OpenFolderButton path={joinHostPath(dir, VIDEOS_DIR)} className="self-start" />
    </>
  )
}
