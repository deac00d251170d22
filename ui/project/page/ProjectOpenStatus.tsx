/*
 * Shows what the user sees while a project is opening, when it does not exist, and when opening
 * takes too long. The opening state is a quiet line with a spinner that appears after a delay; the
 * other two are cards filled from a table that the state indexes. Both ways out, back and retry,
 * are callbacks of the page.
 */
import { CircleAlert, TriangleAlert } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { Spinner } from '../../kit/controls/Spinner'
import { useProjectTexts } from './projectTexts'
import { StatusCard } from './StatusCard'
import type { ProjectRouteState } from './useProjectRouteState'

/** Most projects are open before this, and then nothing flashes up. */
export const OPENING_FADE_DELAY_MS = 400

/**
 * Keyed by route state. canRetry decides more than the second button: with it, going back steps
 * down to the outline variant, and the text about the folder may appear.
 */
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
  /**
   * Leaves opening, missing and recovery. A new route state has to be excluded here or given an
   * entry in the table, or the lookup below no longer type-checks.
   */
  state: Exclude<ProjectRouteState, 'active' | 'folderMissing' | 'contested'>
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
  // Called ahead of the early return, because hooks must run in the same order on each render.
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
    <StatusCard
      icon={icon}
      title={t(titleKey)}
      message={t(messageKey, { name })}
      actions={
        <>
          <Button variant={canRetry ? 'outline' : 'default'} onClick={onBack}>
            {t('projects.backToProjects')}
          </Button>
          {canRetry && <Button onClick={onRetry}>{t('projects.retryOpen')}</Button>}
        </>
      }
    >
      {canRetry && hasFailed && <p className="text-balance text-sm">{texts.folderOutOfReach}</p>}
    </StatusCard>
  )
}

function useIsDue(): boolean {
  const [isDue, setDue] = useState(false)
  useEffect(() => {
    // Counts from mounting: a project that opens after 300 ms takes this away first, the timer is
    // cleared, and no message was seen.
    const timer = setTimeout(() => setDue(true), OPENING_FADE_DELAY_MS)
    return () => clearTimeout(timer)
  }, [])
  return isDue
}
