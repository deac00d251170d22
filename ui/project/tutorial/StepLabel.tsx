import { useQuery } from '@tanstack/react-query'
import type { ParseKeys } from 'i18next'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { invokeShellOpenUrl } from '../../client/ipcClient'
import { CANVAS_CONTROL } from '../../kit/canvas/markers'
import { Button } from '../../kit/controls/Button'
import { appConfigQuery } from '../../online/appConfig'
import type { StepKey } from '../tools'
import { TutorialButton } from './Tutorial'

// Two lines of it fit between a label and the chip of its node.
const SMALL_TEXT = 'text-[13px] text-muted-foreground leading-[18px]'

/** What the first step is about, and where to get help with it; from people if the service names some. */
export function StepOneDescription({
  descKey,
  workflow,
}: {
  descKey: ParseKeys
  workflow: string
}) {
  const { t } = useTranslation()
  const communityUrl = useQuery(appConfigQuery).data?.communityUrl
  return (
    <div className={`grid gap-1.5 ${SMALL_TEXT}`}>
      <p>{t(descKey)}</p>
      <div className="flex items-center gap-2">
        <TutorialButton workflow={workflow} className={CANVAS_CONTROL} />
        {communityUrl && (
          <span>
            {t('workflow.step1DescOr')}{' '}
            <Button
              variant="link"
              className={`h-auto p-0 text-primary sm:h-auto sm:text-[13px] ${CANVAS_CONTROL}`}
              onClick={() => invokeShellOpenUrl(communityUrl)}
            >
              {t('workflow.step1DescZalo')}
            </Button>
            .
          </span>
        )}
      </div>
    </div>
  )
}

interface StepLabelProps {
  /** Such as `sceneWorkflow.step1`; the description is under the same key with "Desc" appended. */
  labelKey: StepKey
  workflow: string
  /** Stands below the description. */
  children?: ReactNode
}

/** What stands above a step. The first one also leads to the tutorial and to people who help. */
export function StepLabel({ labelKey, workflow, children }: StepLabelProps) {
  const { t } = useTranslation()
  const descKey = `${labelKey}Desc` as const
  return (
    // Opaque, as an arrow that ends in the step's node may pass behind.
    <div className="grid w-max gap-0.5 bg-background">
      <h2 className="font-heading font-semibold text-base">{t(labelKey)}</h2>
      {labelKey.endsWith('.step1') ? (
        <StepOneDescription descKey={descKey} workflow={workflow} />
      ) : (
        <p className={`max-w-[520px] ${SMALL_TEXT}`}>{t(descKey)}</p>
      )}
      {children && <p className={SMALL_TEXT}>{children}</p>}
    </div>
  )
}
