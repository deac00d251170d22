/*
 * Finds the area that a tool belongs to, then that area's running work in the project, and draws a
 * spinner or a dot from its progress. Without running work it draws nothing.
 */
import { useTranslation } from 'react-i18next'
import { Spinner } from '../../kit/controls/Spinner'
import { useAreas } from '../../project/area'
import { type RunningWork, useProgress, useRunning } from '../../project/work'

interface ToolSignProps {
  toolId: string
  projectId: string
}

/** Tells from everywhere that a tool is at work, and that there is something new in it. */
export function ToolSign({ toolId, projectId }: ToolSignProps) {
  const area = useAreas().find(({ tools }) => tools.some(({ id }) => id === toolId))
  // Hooks must run on every render, so a tool without an area passes null instead of returning
  // early.
  const running = useRunning(area?.work ?? null, projectId)
  return running && <Sign running={running} />
}

function Sign({ running }: { running: RunningWork }) {
  const { t } = useTranslation()
  const { phase, news } = useProgress(running)
  // Work under way comes first: the dot for news shows only once the phase is neither of these.
  if (phase === 'busy' || phase === 'awaiting') {
    return (
      <>
        <Spinner className="size-3.5 text-muted-foreground" />
        <span className="sr-only">({t('workNews.working')})</span>
      </>
    )
  }
  return (
    news && (
      <>
        <span className="block size-2 rounded-full bg-primary" />
        <span className="sr-only">({t('workNews.isNew')})</span>
      </>
    )
  )
}
