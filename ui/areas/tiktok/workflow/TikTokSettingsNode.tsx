import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { useStepTexts } from '../../../project/useStepTexts'
import { FIRST_ROW } from './firstRow'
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
      className={FIRST_ROW}
    >
      <TargetHandle position="left" />
      {/* Where the window is low, the button below still has room; English takes two rows more. */}
      <NodeCard className="low:gap-2 gap-4 p-4 low:py-3 [@container(height<700px)]:[&:lang(en)]:gap-2 [@container(height<700px)]:[&:lang(en)]:py-3">
        <PostFields />
      </NodeCard>
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
  )
}
