/*
 * Shows a placeholder for the current tool: its name and description as the header, then a card
 * saying that the project is ready, with the project's folder and a button to open it. The tool
 * comes from the address and the folder from the open project, so it belongs inside the project
 * page.
 */
import { useTranslation } from 'react-i18next'
import { EmptyMedia } from '../../kit/content/Empty'
import { HeaderContent } from '../../kit/content/HeaderContent'
import { Card } from '../../kit/controls/Card'
import { OpenFolderButton } from '../../media/OpenFolderButton'
import { useOpenProject } from '../activeProject'
import { useProjectTexts } from './projectTexts'
import { useCurrentTool } from './useCurrentTool'

/** The place of a tool that is still being built. */
export function ToolToCome() {
  const { t } = useTranslation()
  const texts = useProjectTexts()
  const tool = useCurrentTool()
  const { dir } = useOpenProject()
  // The address may match no tool. The check follows the hooks, which must all run on each render.
  if (!tool) return null
  return (
    <HeaderContent title={t(tool.nameKey)} description={t(tool.descriptionKey)}>
      <Card className="max-w-xl items-start gap-4 p-6">
        <EmptyMedia variant="icon" className="mb-1">
          <tool.icon />
        </EmptyMedia>
        <h2 className="title-lines font-heading font-semibold text-lg">{texts.toolToCome}</h2>
        <p className="text-muted-foreground text-sm">{texts.projectReady}</p>
        <p className="wrap-anywhere select-text rounded-lg bg-muted px-3 py-2 text-sm">{dir}</p>
        <OpenFolderButton path={dir} />
      </Card>
    </HeaderContent>
  )
}
