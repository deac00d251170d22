import { ArrowRight, ChevronDown } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { VIDEOS_DIR } from '../../../common/projects'
import type { PoolKey } from '../../../common/videos'
import { joinHostPath } from '../../client/ipcClient'
import { TargetHandle } from '../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { CutText } from '../../kit/content/CutText'
import { Button } from '../../kit/controls/Button'
import { Menu, MenuItem, MenuPopup, MenuTrigger } from '../../kit/overlays/Menu'
import { OpenFolderButton } from '../../media/OpenFolderButton'
import { useOpenProject } from '../activeProject'
import type { MadeFiles, WorkflowId } from '../tools'
import { useNextStepTexts } from './nextStepTexts'
import { type NextStepTarget, useNextStep } from './useNextStep'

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

type NextStepRowProps = NextStepTarget & { paths: string[] }

function NextStepRow({ id, icon: Icon, nameKey, descriptionKey, pools, paths }: NextStepRowProps) {
  const { t } = useTranslation()
  const { send } = useNextStep()
  const disabled = paths.length === 0
  /** Tells the buttons of the tools apart for a screen reader. */
  const nameOf = (action: 'nextStep.use' | 'nextStep.useIn') => `${t(action)}: ${t(nameKey)}`
  return (
    <div className="flex items-center gap-3 rounded-lg border p-3">
      <Icon aria-hidden className="size-5 shrink-0 text-muted-foreground" />
      <div className="grid min-w-0 grow">
        <CutText className="font-medium text-sm">{t(nameKey)}</CutText>
        <span className="text-muted-foreground text-xs">{t(descriptionKey)}</span>
      </div>
      {pools ? (
        <Menu>
          <MenuTrigger
            aria-label={nameOf('nextStep.useIn')}
            disabled={disabled}
            render={<Button size="sm" variant="outline" />}
          >
            {t('nextStep.useIn')}
            <ChevronDown />
          </MenuTrigger>
          <MenuPopup align="end">
            {pools.map((pool) => (
              <PoolTargetItem key={pool} pool={pool} onClick={() => send(id, paths, pool)} />
            ))}
          </MenuPopup>
        </Menu>
      ) : (
        <Button
          size="sm"
          variant="outline"
          aria-label={nameOf('nextStep.use')}
          disabled={disabled}
          onClick={() => send(id, paths)}
        >
          {t('nextStep.use')}
          <ArrowRight />
        </Button>
      )}
    </div>
  )
}

const PoolTargetItem = ({ pool, onClick }: { pool: PoolKey; onClick(): void }) => (
  <MenuItem onClick={onClick}>{useTranslation().t(`workflow.tabs.${pool}`)}</MenuItem>
)
