import { CircleAlert, TriangleAlert } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { Card } from '../../kit/controls/Card'
import { Spinner } from '../../kit/controls/Spinner'
import { useProjectTexts } from './projectTexts'
import type { ProjectRouteState } from './useProjectRouteState'

/** Most projects are open before this, and then nothing flashes up. */
export const OPENING_FADE_DELAY_MS = 400

const PROJECT_OPEN_STATUS = {
  missing: {
    icon: <CircleAlert className="text-destructive" />,
    titleKey: 'projects.missingTitle',
    messageKey: 'projects.missingMessage',
    canRetry: false,
  },
  recovery: {
    icon: <TriangleAlert className="text-warning" />,
    titleKey: 'projects.recoveryTitle',
    messageKey: 'projects.recoveryMessage',
    canRetry: true,
  },
} as const

interface ProjectOpenStatusProps {
  state: Exclude<ProjectRouteState, 'active'>
  name: string
  /** The project's folder could not be used. */
  hasFailed: boolean
  onRetry(): void
  onBack(): void
}

/** Stands in for the tools until the project is open. */
export function ProjectOpenStatus(props: ProjectOpenStatusProps) {
  const { state, name, hasFailed, onRetry, onBack } = props
  const { t } = useTranslation()
  const texts = useProjectTexts()
  const isDue = useIsDue()
  if (state === 'opening') {
    return (
      isDue && (
        <p
          role="status"
          className="flex h-full items-center justify-center gap-2 text-muted-foreground transition-opacity duration-200 starting:opacity-0"
        >
          <Spinner className="size-4" />
          {t('projects.openingMessage', { name })}
        </p>
      )
    )
  }
  const { icon, titleKey, messageKey, canRetry } = PROJECT_OPEN_STATUS[state]
  return (
    <div className="flex h-full items-center justify-center">
      <Card role="alert" className="max-w-md items-center gap-4 p-8 text-center [&>svg]:size-8">
        {icon}
        <div className="grid gap-2">
          <h1 className="title-lines font-heading font-semibold text-lg">{t(titleKey)}</h1>
          <p className="wrap-anywhere text-balance text-muted-foreground text-sm">
            {t(messageKey, { name })}
          </p>
          {canRetry && hasFailed && (
            <p className="text-balance text-sm">{texts.folderOutOfReach}</p>
          )}
        </div>
        <div className="flex flex-wrap justify-center gap-2">
          <Button variant={canRetry ? 'outline' : 'default'} onClick={onBack}>
            {t('projects.backToProjects')}
          </Button>
          {canRetry && <Button onClick={onRetry}>{t('projects.retryOpen')}</Button>}
        </div>
      </Card>
    </div>
  )
}

function useIsDue(): boolean {
  const [isDue, setDue] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setDue(true), OPENING_FADE_DELAY_MS)
    return () => clearTimeout(timer)
  }, [])
  return isDue
}
