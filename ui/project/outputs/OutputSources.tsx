/*
 * Draws the tabs that switch between sources of made videos, and the notice for a source that has
 * none. The tabs hold no state and report a choice through `onChange`. The notice goes from the
 * source to its output folder, from there to a tool's id and on to the tool, which gives the
 * button its route, icon and name.
 */
import { useTranslation } from 'react-i18next'
import { Tabs, TabsList, TabsTab } from '../../kit/content/Tabs'
import { Button } from '../../kit/controls/Button'
import { Link } from '../../kit/Link'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import { DialogNotice } from '../../kit/overlays/Dialog'
import { type OutputSource, useProjectTools } from '../area'
import { useOutputFolders } from './workflowOutputs'

interface OutputSourceTabsProps {
  sources: readonly OutputSource[]
  value: OutputSource | null
  onChange(source: OutputSource): void
}

/** Nothing where there is no choice. */
export function OutputSourceTabs({ sources, value, onChange }: OutputSourceTabsProps) {
  const { t } = useTranslation()
  // Null also lets the picker's header vanish, which is hidden while it is empty.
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

/** Says that a source has no videos yet, and leads to the tool that makes them. */
export function OutputSourceEmpty({ source }: { source: OutputSource }) {
  const { t } = useTranslation()
  const hasRoute = useHasRoute()
  const folders = useOutputFolders()
  // Undefined if no folder belongs to the source. Then no tool is found either, and the text
  // stands without a button.
  const toolId = folders.find((folder) => folder.source === source)?.toolId
  const tool = useProjectTools().find(({ id }) => id === toolId)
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
