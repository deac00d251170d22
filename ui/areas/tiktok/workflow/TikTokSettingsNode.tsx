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
    >
      <TargetHandle position="left" />
      <NodeCard className="gap-4 p-4">
        <PostFields />
      </NodeCard>
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
  )
}
