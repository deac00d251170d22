/*
 * Lets the user switch between the sources of finished videos, and fills the place of a source
 * that has none. The tabs hold no state: the owner passes the value and hears of changes through
 * onChange. The empty notice maps its source to a tool and offers a button to it, but just when
 * that tool exists, a project is active and the tool's route is there; otherwise the text stands
 * alone.
 */
import { useNavigate } from '@tanstack/react-router'
import { useTranslation } from 'react-i18next'
import { AppMachineContext } from '../app/appMachine'
import { PROJECT_TOOLS } from '../app/tools'
import { Tabs, TabsList, TabsTab } from '../kit/content/Tabs'
import { Button } from '../kit/controls/Button'
import { useHasRoute } from '../kit/layout/useHasRoute'
import type { OutputSource } from './workflowOutputs'

interface OutputSourceTabsProps {
  sources: readonly OutputSource[]
  value: OutputSource
  onChange(source: OutputSource): void
}

/** Nothing where there is no choice. */
export function OutputSourceTabs({ sources, value, onChange }: OutputSourceTabsProps) {
  const { t } = useTranslation()
  if (sources.length < 2) return null
  return (
    <Tabs value={value} onValueChange={onChange}>
      <TabsList className="w-full">
        {sources.map((source) => (
          <TabsTab key={source} value={source} className="flex-1">
            {t(`workflowOutputs.source.${source}`)}
          </TabsTab>
        ))}
      </TabsList>
    </Tabs>
  )
}

/**
 * The Record type demands an entry for each OutputSource, but the values are plain strings that
 * the compiler doesn't compare with the ids in PROJECT_TOOLS. Renaming a tool's id means changing
 * it here too.
 */
const SOURCE_WORKFLOWS: Record<OutputSource, string> = {
  batch: 'video-workflow',
  edited: 'scene-workflow',
  titled: 'title-workflow',
}

interface OutputSourceEmptyProps {
  source: OutputSource
  /** Called before the user is taken to the tool. */
  onNavigate(): void
}

/** Says that a source has no videos yet, and leads to the tool that makes them. */
export function OutputSourceEmpty({ source, onNavigate }: OutputSourceEmptyProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const hasRoute = useHasRoute()
  const projectId = AppMachineContext.useSelector(({ context }) => context.activeProjectId)
  // For 'edited' this looks for the tool whose id is 'scene-workflow'. Without a match it is
  // undefined, and the button is left out.
  const tool = PROJECT_TOOLS.find(({ id }) => id === SOURCE_WORKFLOWS[source])

  // Calls onNavigate first, so the owner can react before the route changes.
  function open(to: string, params: { projectId: string }) {
    onNavigate()
    navigate({ to, params })
  }

  return (
    <div className="flex flex-col items-center gap-4 py-8 text-muted-foreground text-sm">
      {t(`workflowOutputs.empty.${source}`)}
      {tool && projectId && hasRoute(tool.routeTo) && (
        <Button variant="outline" size="sm" onClick={() => open(tool.routeTo, { projectId })}>
          <tool.icon />
          {t('workflowOutputs.openWorkflow', { name: t(tool.nameKey) })}
        </Button>
      )}
    </div>
  )
}
