import { ArrowRight, ChevronDown } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { PoolKey } from '../../../common/videos'
import { Button } from '../../kit/controls/Button'
import { Menu, MenuItem, MenuPopup, MenuTrigger } from '../../kit/overlays/Menu'
import { type NextStepTarget, useNextStep } from './useNextStep'

type NextStepRowProps = NextStepTarget & { paths: string[] }

/** A tool, and the button that hands it these files. */
export function NextStepRow({
  id,
  icon: Icon,
  nameKey,
  descriptionKey,
  pools,
  paths,
}: NextStepRowProps) {
  const { t } = useTranslation()
  const { send } = useNextStep()
  const disabled = paths.length === 0
  /** Tells the buttons of the tools apart for a screen reader. */
  const nameOf = (action: 'nextStep.use' | 'nextStep.useIn') => `${t(action)}: ${t(nameKey)}`
  return (
    <div className="flex items-center gap-3 rounded-lg border p-3">
      <Icon aria-hidden className="size-5 shrink-0 text-muted-foreground" />
      <div className="grid min-w-0 grow">
        <span className="font-medium text-sm">{t(nameKey)}</span>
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
