import { useTranslation } from 'react-i18next'
import { EDIT_TOOL_IDS, type EditToolId, videoEditedTools } from '../../../../common/sceneEdits'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { CutText } from '../../../kit/content/CutText'
import { Button } from '../../../kit/controls/Button'
import { EDIT_TOOLS } from '../editTools'
import { isEdited } from '../sceneList'
import { isExportableVideo, useSceneWorkflow } from './sceneWorkflow'

/** What has been edited so far, and the way to the editor. */
export function SceneEditNode() {
  const { t } = useTranslation()
  const { state, openEditor } = useSceneWorkflow()
  const { videos } = state
  const first = videos.find(({ fault }) => !fault)
  return (
    <NodeFrame label={t('sceneWorkflow.tabEdit')} className="w-[480px]">
      <TargetHandle position="left" />
      <NodeCard className="gap-3 p-4">
        <ul className="grid grid-cols-2 gap-x-6 gap-y-2">
          {EDIT_TOOL_IDS.map((tool) => (
            <ToolRow key={tool} tool={tool} />
          ))}
        </ul>
        <div className="flex items-center justify-between gap-3">
          <p className="text-muted-foreground text-sm">
            {t('sceneWorkflow.editedSummary', {
              edited: videos.filter(isEdited).length,
              total: videos.length,
            })}
          </p>
          <Button
            variant={videos.some(isExportableVideo) ? 'outline' : 'default'}
            disabled={!first}
            onClick={() => first && openEditor(first.path)}
          >
            {t('sceneWorkflow.openEditor')}
          </Button>
        </div>
      </NodeCard>
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
  )
}

/** In how many videos a tool was used. */
function ToolRow({ tool }: { tool: EditToolId }) {
  const { t } = useTranslation()
  const { videos } = useSceneWorkflow().state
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
