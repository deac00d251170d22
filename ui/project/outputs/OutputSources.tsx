import { Link } from '@tanstack/react-router'
import { useTranslation } from 'react-i18next'
import { PROJECT_TOOLS } from '../tools'
import { Tabs, TabsList, TabsTab } from '../../kit/content/Tabs'
import { Button } from '../../kit/controls/Button'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import { DialogNotice } from '../../kit/overlays/Dialog'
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

const SOURCE_WORKFLOWS: Record<OutputSource, string> = {
  batch: 'video-workflow',
  edited: 'scene-workflow',
  titled: 'title-workflow',
}

/** Says that a source has no videos yet, and leads to the tool that makes them. */
export function OutputSourceEmpty({ source }: { source: OutputSource }) {
  const { t } = useTranslation()
  const hasRoute = useHasRoute()
  const tool = PROJECT_TOOLS.find(({ id }) => id === SOURCE_WORKFLOWS[source])
  return (
    <DialogNotice>
      {t(`workflowOutputs.empty.${source}`)}
      {tool && hasRoute(tool.routeTo) && (
        <Button variant="outline" size="sm" render={<Link to={tool.routeTo} />}>
          <tool.icon />
          {t('workflowOutputs.openWorkflow', { name: t(tool.nameKey) })}
        </Button>
      )}
    </DialogNotice>
  )
}
