import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { useStepTexts } from '../../../project/useStepTexts'
import { CombineSettings } from './CombineSettings'

/** How the clips are put together. */
export const CombineNode = () => (
  <NodeFrame
    label={useTranslation().t('workflow.combineTitle')}
    step={useStepTexts('workflow.step2')}
  >
    <TargetHandle position="left" />
    <NodeCard className="gap-5 p-4 low-canvas:gap-3 low-canvas:py-3">
      <CombineSettings />
    </NodeCard>
    <ColoredSourceHandle position="bottom" />
  </NodeFrame>
)
