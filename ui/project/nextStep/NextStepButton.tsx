import { ArrowRight, ChevronDown } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { isVideoPoolKey, type PoolKey } from '../../../common/videos'
import { HIDDEN_UNLESS_FOCUSED } from '../../kit/canvas/markers'
import { useIsInView } from '../../kit/canvas/useLeadToStep'
import { Button, type ButtonProps } from '../../kit/controls/Button'
import { Menu, MenuItem, MenuPopup, MenuTrigger } from '../../kit/overlays/Menu'
import type { MadeFiles, WorkflowId } from '../tools'
import { type NextStepTarget, useNextStep } from './useNextStep'

interface NextStepButtonProps extends Omit<ButtonProps, 'onClick'> {
  target: Pick<NextStepTarget, 'id' | 'pools'>
  paths: string[]
  /** Called once they are handed over. */
  onSent?(): void
}

/** Hands files to a tool: at once, or to the pool that the user chooses. */
export function NextStepButton(props: NextStepButtonProps) {
  const { target, paths, onSent, children, ...button } = props
  const { t } = useTranslation()
  const nextStep = useNextStep()
  function send(pool?: PoolKey) {
    nextStep.send(target.id, paths, pool)
    onSent?.()
  }
  const disabled = paths.length === 0
  if (!target.pools) {
    return (
      <Button {...button} disabled={disabled} onClick={() => send()}>
        {children}
        <ArrowRight />
      </Button>
    )
  }
  const { pools } = target
  function sendToAll() {
    nextStep.sendToPools(Object.fromEntries(pools.map((pool) => [pool, paths])))
    onSent?.()
  }
  return (
    <Menu>
      <MenuTrigger disabled={disabled} render={<Button {...button} />}>
        {children}
        <ChevronDown />
      </MenuTrigger>
      <MenuPopup align="end">
        {pools.every(isVideoPoolKey) && ( // a voice-over says what belongs in one part
          <MenuItem onClick={sendToAll}>{t('nextStep.allClips')}</MenuItem>
        )}
        {pools.map((pool) => (
          <MenuItem key={pool} onClick={() => send(pool)}>
            {t(`workflow.tabs.${pool}`)}
          </MenuItem>
        ))}
      </MenuPopup>
    </Menu>
  )
}

interface FirstNextStepProps {
  paths: string[]
  /** The last step of the workflow hands on more than these. */
  isPart?: boolean
  unit: MadeFiles
  /** That has made them. */
  workflow: WorkflowId
  /** The user has nothing else to do in that workflow. */
  isDue: boolean
}

/** Beside what was made: the first of the tools that go on with it, unless their own step is seen and does the same. */
export function FirstNextStep(props: FirstNextStepProps) {
  const { paths, isPart = false, unit, workflow, isDue } = props
  const { t } = useTranslation()
  const [target] = useNextStep().targetsOf(workflow, unit)
  const isSaidBelow = useIsInView('next') && !isPart
  if (!target) return null
  return (
    <NextStepButton
      target={target}
      paths={paths}
      variant={isDue && !isSaidBelow ? 'default' : 'outline'}
      className={isSaidBelow ? HIDDEN_UNLESS_FOCUSED : ''}
    >
      {t(target.menuNameKey ?? target.nameKey)}
    </NextStepButton>
  )
}
