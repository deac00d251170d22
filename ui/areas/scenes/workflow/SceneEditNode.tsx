/*
 * Renders the editing step of the workflow: how many videos of the list were edited, and for each
 * tool how many videos it was used in. Both components read the same workflow context and count
 * anew on each render, so there is no tally to keep in step with the list.
 */
import { useTranslation } from 'react-i18next'
import { EDIT_TOOL_IDS, type EditToolId, videoEditedTools } from '../../../../common/scenes/edits'
import { CutText } from '../../../kit/content/CutText'
import { EditNode } from '../../../project/exportWorkflow/EditNode'
import { EDIT_TOOLS } from '../editor/editTools'
import { isEdited } from '../work/sceneList'
import { useSceneWorkflow } from './sceneWorkflow'

/** What has been edited so far, and the way to the editor. */
export function SceneEditNode() {
  const { t } = useTranslation()
  const { state, openEditor } = useSceneWorkflow()
  const { videos } = state
  const edited = videos.filter(isEdited).length
  return (
    <EditNode
      label={t('sceneWorkflow.tabEdit')}
      summary={t('sceneWorkflow.editedSummary', { edited, total: videos.length })}
      videos={videos}
      onEdit={openEditor}
    >
      {EDIT_TOOL_IDS.map((tool) => (
        <ToolRow key={tool} tool={tool} />
      ))}
    </EditNode>
  )
}

/** In how many videos a tool was used. */
function ToolRow({ tool }: { tool: EditToolId }) {
  const { t } = useTranslation()
  const { videos } = useSceneWorkflow().state
  // Counts videos, not uses: a tool used five times in one video adds 1. A video edited with two
  // tools counts in both rows, so the rows can add up to more than the edited total.
  const count = videos.filter((video) => videoEditedTools(video).includes(tool)).length
  const Icon = EDIT_TOOLS[tool]
  return (
    <li className="flex items-center gap-2 text-sm">
      <Icon aria-hidden className="size-4 shrink-0 text-muted-foreground" />
      <CutText className="grow">{t(`editWorkflow.tool.${tool}`)}</CutText>
      {count > 0 ? (
        <span className="flex shrink-0 items-center gap-1.5 text-xs tabular-nums before:size-1.5 before:rounded-full before:bg-success">
          {t('sceneWorkflow.toolVideoCount', { count })}
        </span>
      ) : (
        <span aria-hidden className="text-muted-foreground">
          -
        </span>
      )}
    </li>
  )
}
