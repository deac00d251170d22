import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { useStepTexts } from '../../../project/useStepTexts'
import { PostFields } from './PostFields'
import { useActiveDraft } from './useActiveDraft'

/** What the videos of the chosen account say, and how they are posted. */
export function TikTokSettingsNode() {
  const { t } = useTranslation()
  const { labelWith } = useActiveDraft()
  return (
    <NodeFrame
      label={labelWith(t('tiktokWorkflow.tabSettings'))}
      step={useStepTexts('tiktokWorkflow.step3')}
      className="[&:lang(en)>div>p]:tracking-tight" // or it takes two rows
    >
      <TargetHandle position="left" />
      {/* Where the window is low, the button below still has room. */}
      <NodeCard className="gap-4 p-4 low-canvas:gap-1 low-canvas:py-1.5 [@container(580px<=height<700px)]:gap-2 [@container(580px<=height<700px)]:py-3">
        <PostFields />
      </NodeCard>
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
  )
}
